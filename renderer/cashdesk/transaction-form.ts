/*
 * Holds the typed state of a cash transaction and turns it into a request. The VAT part is worked
 * out apart and merged in, and one unusable field makes the whole result undefined.
 */
import { toBasisPoints } from '#common/decimal.ts'
import type { CashTransactionKind, RecordCashTransactionInput } from '#contract/cash.ts'
import { typedAmount, typedSignedAmount } from '#renderer/ui/amount-limit.ts'

export interface TransactionForm {
  readonly kind: CashTransactionKind
  readonly amount: string
  readonly tax: string
  readonly recovery: 'undecided' | 'full' | 'none' | 'partial'
  /** Kept as text: as a number, "12." would lose its point while it is typed. */
  readonly percent: string
  readonly reference: string
  readonly notes: string
}

/**
 * The form knows no session, so whoever sends the request has to add the id.
 */
export type TransactionRequest = Omit<RecordCashTransactionInput, 'sessionId'>

export const BLANK_TRANSACTION: TransactionForm = {
  kind: 'deposit',
  amount: '',
  tax: '0',
  recovery: 'undecided',
  percent: '50',
  reference: '',
  notes: '',
}

/**
 * The empty text needs its own test because Number('') is 0. A text that is no number gives NaN
 * and fails both comparisons.
 */
export const isPercent = (text: string): boolean => text !== '' && Number(text) >= 0 && Number(text) <= 100

/** Undefined while a field shows an error. */
export function transactionRequest(form: TransactionForm): TransactionRequest | undefined {
  const { kind } = form
  const amount = kind === 'adjustment' ? typedSignedAmount(form.amount) : typedAmount(form.amount)
  // Other kinds ignore the tax field, so a text left there cannot block a deposit.
  const vat = kind === 'expense' ? expenseVat(form) : { taxAmount: 0 }
  if (amount === undefined || !vat) return undefined
  return { kind, amount, ...vat, reference: form.reference.trim() || null, notes: form.notes.trim() || null }
}

/**
 * In basis points, where 10,000 is the whole tax. Undecided stays undefined, which differs from 0,
 * a decision to recover nothing.
 */
const RATES = { undecided: undefined, full: 10_000, none: 0 }

function expenseVat({ tax, recovery, percent }: TransactionForm) {
  const taxAmount = typedAmount(tax)
  if (taxAmount === undefined) return undefined
  if (recovery !== 'partial') return { taxAmount, vatRecoveryBps: RATES[recovery] }
  // "50" gives 5,000 basis points.
  return isPercent(percent) ? { taxAmount, vatRecoveryBps: toBasisPoints(Number(percent)) } : undefined
}

/*
 * Takes the cashier's method and amount, turns them into payments or a problem on every render,
 * and passes valid payments to onComplete. The typed text is the only stored form of the amount;
 * the parsed number, the payments and the outcome are derived from it. A sale already sent comes
 * from the register store and locks the choice, so that sending again repeats the same payments.
 * Scans, failures and slow answers share one message area.
 */
import { type KeyboardEvent, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import type { SaleType } from '#contract/sale-record.ts'
import type { PaymentInput } from '#contract/sales.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { ChoiceButtons } from '#renderer/ui/choice-buttons.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { formatDecimalInput, parseMoneyAmount } from '#renderer/ui/decimal-text.ts'
import { Dialog } from '#renderer/ui/dialog.tsx'
import { Field } from '#renderer/ui/field.tsx'
import { useT } from '#renderer/ui/language.ts'
import { MoneyInput } from '#renderer/ui/money-input.tsx'
import { useAction } from '#renderer/ui/use-action.ts'
import { useIsLate } from '#renderer/ui/use-is-late.ts'
import { sentSaleOf } from '../cart/register-store.ts'
import { useMissedScans } from '../cart/use-missed-scans.ts'
import { useRegisterStore } from '../cart/use-register-store.ts'
import { type EnteredPayment, enteredPayment, proposedAmount, type TenderMethod } from './entered-payment.ts'
import { LargeAmount } from './large-amount.tsx'
import { payment } from './payment-labels.ts'

interface RegisterPaymentDialogProps {
  readonly open: boolean
  /** In riyals, with VAT. */
  readonly total: number
  readonly saleType: SaleType
  /** How the customer seems to pay. */
  readonly firstMethod?: TenderMethod
  readonly onOpenChange: (open: boolean) => void
  /** Completes the sale and closes the dialog; a failure is shown in it. */
  readonly onComplete: (payments: PaymentInput[]) => Promise<void>
}

const METHODS = ['cash', 'card'] as const

/**
 * Takes the payment for the cart. Each opening and each new total start with fresh entries, unless the sale has been
 * sent: then it shows what was sent, until there is an answer.
 */
export const RegisterPaymentDialog = (props: RegisterPaymentDialogProps) =>
  props.open && <OpenPaymentDialog {...props} />

/**
 * Mounted only while the dialog is open, so the initial state below is worked out anew at each
 * opening.
 */
function OpenPaymentDialog(props: RegisterPaymentDialogProps) {
  const { total, saleType, firstMethod = 'cash', onOpenChange, onComplete } = props
  const t = useT()
  const sent = useRegisterStore(sentSaleOf)
  const customerName = useRegisterStore(cart => cart.customerName)
  // The part paid by cash or card. It is undefined when nothing was sent or the whole sale went on
  // account; in the latter case the method falls back to cash and the proposed amount to 0, which
  // gives the same payments again.
  const tender = sent?.payments.find(({ method }) => method !== 'credit')
  const sentMethod = tender?.method === 'card' ? 'card' : 'cash'
  const [method, setMethod] = useState<TenderMethod>(sent ? sentMethod : firstMethod)
  const proposed = (by: TenderMethod) => formatDecimalInput(proposedAmount({ total, saleType, method: by }))
  const [text, setText] = useState(tender ? formatDecimalInput(tender.amount) : proposed(method))
  // The total that the entries were made for, compared on each render to notice a changed cart.
  const [enteredFor, setEnteredFor] = useState(total)
  const [wasScanned, setScanned] = useState(false)
  const { isBusy, error, run, clearError } = useAction()
  const isLate = useIsLate(isBusy)
  // not by remounting, which would forget a completion that is under way
  if (enteredFor !== total) {
    // Set during render, so React renders again at once with the fresh entries. Without this line
    // the condition would stay true and the render would loop.
    setEnteredFor(total)
    setMethod(firstMethod)
    setText(proposed(firstMethod))
    setScanned(false)
    clearError()
  }
  const amountField = useRef<HTMLInputElement>(null)
  const submitButton = useRef<HTMLButtonElement>(null)
  // the reader takes a scan back out of the amount, and keeps its Enter from completing the sale
  useMissedScans({ enabled: true, onMissed: () => setScanned(true) })

  // A cash-type sale by card charges exactly the total, so there is no amount to enter. A credit
  // sale by card still needs one, since the card may cover only a part.
  const isCard = method === 'card' && saleType === 'cash'
  const received = parseMoneyAmount(text)
  // For a credit sale of 37.30 with 10.10 by card this gives two payments, 10.10 by card and 27.20
  // on account.
  const entered = enteredPayment({ total, saleType, method, received })
  const payments = 'payments' in entered ? entered.payments : undefined
  const submit = () => {
    // Enter in the amount field comes here without passing the disabled button, so a problem must
    // stop it too.
    if (!payments) return
    // The scan warning takes precedence over the error and would hide a failure of this attempt.
    setScanned(false)
    void run(() => onComplete(payments))
  }
  // For a credit sale of 37.30, cash proposes 0 and card 37.30. An untouched 0 therefore becomes
  // 37.30 on switching to card, while a typed 10.10 is kept.
  const choose = (chosen: TenderMethod) => {
    if (isBusy || sent) return
    // The amount field comes and goes with the method, so the DOM has to be up to date before the
    // focus is moved below.
    flushSync(() => {
      setMethod(chosen)
      // an amount that the cashier has typed stays
      if (received === parseMoneyAmount(proposed(method))) setText(proposed(chosen))
    })
    // With no amount field, as in a cash-type sale by card, the focus goes to the submit button
    // and Enter completes the sale.
    const next = amountField.current ?? submitButton.current
    next?.focus()
    amountField.current?.select()
  }
  const edit = (typed: string) => {
    setText(typed)
    if (parseMoneyAmount(typed) === received) return // leaving the field only tidies its text
    setScanned(false)
    clearError()
  }
  const onKey = (event: KeyboardEvent) => {
    // Enter on a button already clicks it, so submitting here as well would send twice, or
    // complete the sale from the Back button.
    if (event.key === 'Enter' && !event.shiftKey && !(event.target instanceof HTMLButtonElement)) submit()
    if (event.key !== 'F7') return // as at the register
    event.preventDefault() // a browser would turn on caret browsing
    choose('card')
  }
  const message = wasScanned ? t(payment.scanDuringPayment) : error?.message
  // While busy, a notice appears only once the answer is late; otherwise only for a sale sent
  // before. A message takes its place.
  const notice = isBusy ? isLate && common.stillTrying : sent && payment.sentBefore
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: hears the keys of the whole dialog
    <div className="contents" onKeyDown={onKey}>
      <Dialog
        open
        onOpenChange={onOpenChange}
        title={t(payment.completePayment)}
        isBusy={isBusy}
        footer={
          <>
            <Button size="large" disabled={isBusy} onClick={() => onOpenChange(false)}>
              {t(common.back)}
            </Button>
            <Button
              ref={submitButton}
              autoFocus={sent !== undefined || isCard}
              size="large"
              look="primary"
              className="grow"
              disabled={isBusy || !payments}
              onClick={submit}
            >
              {isBusy ? '…' : t(sent ? common.sendAgain : payment.completeSale)}
            </Button>
          </>
        }
      >
        <div className="flex flex-col gap-3.5">
          <LargeAmount label={t(common.total)} amount={total} />
          {saleType === 'credit' && (
            <p className="flex flex-wrap items-baseline gap-x-3">
              {t(payment.onAccountOf)}
              <bdi className="text-large font-semibold wrap-anywhere">{customerName}</bdi>
            </p>
          )}
          {sent ? (
            <LargeAmount label={t(common[method])} amount={received} />
          ) : (
            <>
              <ChoiceButtons
                label={t(common.method)}
                className="h-11! text-large"
                options={METHODS.map(value => ({ value, text: t(common[value]) }))}
                value={method}
                onValueChange={choose}
              />
              {isCard ? (
                <p className="rounded-medium bg-sunken px-4 py-3">{t(payment.cardPaymentNote)}</p>
              ) : (
                <Field label={t(payment.amountReceived)}>
                  {control => (
                    <MoneyInput
                      {...control}
                      ref={amountField}
                      autoFocus
                      readOnly={isBusy}
                      maxLength={20}
                      className="h-12! text-title font-semibold rtl:text-left"
                      value={text}
                      onValueChange={edit}
                      onFocus={event => event.currentTarget.select()}
                    />
                  )}
                </Field>
              )}
            </>
          )}
          {!isCard && <Outcome entered={entered} saleType={saleType} />}
          {message ? (
            <Alert tone={sent ? 'warn' : 'bad'}>{message}</Alert>
          ) : (
            notice && <Alert tone="warn">{t(notice)}</Alert>
          )}
        </div>
      </Dialog>
    </div>
  )
}

interface OutcomeProps {
  readonly entered: EnteredPayment
  readonly saleType: SaleType
}

/** What the amount leads to. Always as high, so that the dialog doesn't jump while the cashier types. */
function Outcome({ entered, saleType }: OutcomeProps) {
  const t = useT()
  // A credit sale shows what goes on account, other sales the change: 100 received for 37.25 shows
  // 62.75.
  const isCredit = saleType === 'credit'
  return (
    <div className="grid min-h-16 *:items-center">
      {'problem' in entered ? (
        <Alert tone="warn">{t(payment[entered.problem])}</Alert>
      ) : (
        <LargeAmount
          label={t(isCredit ? payment.onAccount : payment.changeLabel)}
          amount={isCredit ? entered.onAccount : entered.change}
          className="rounded-medium bg-accent-soft px-3.5 text-accent-text"
        />
      )}
    </div>
  )
}

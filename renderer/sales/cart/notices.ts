import { createStore } from 'zustand/vanilla'
import type { Label } from '#renderer/ui/language.ts'

/** Goods that were scanned but not added, or another matter that somebody has to deal with. */
interface Notice {
  readonly text: Label
  /** The code or item that the text is about; empty for none. */
  readonly about: string
  /** When it happened, the earliest first: two scans of one code are two things on the counter. */
  readonly times: readonly number[]
}

interface PrintFailure {
  readonly reason: Label
  /** Absent for a trial print, and for a receipt that was printed before. */
  readonly receipt: Receipt | undefined
}

interface Receipt {
  readonly id: string
  readonly invoiceNumber: string | null
}

interface Notices {
  /** The newest last. */
  readonly notices: readonly Notice[]
  readonly printFailures: readonly PrintFailure[]
}

/** What somebody at the register has to deal with. It outlives the next scan, the sale and the screen. */
export const noticeStore = createStore<Notices>()(() => ({ notices: [], printFailures: [] }))

/** Keeps the notice in sight until it is settled or dismissed. */
export function keepNotice(text: Label, about = ''): void {
  const { notices } = noticeStore.getState()
  const known = notices.find(notice => notice.about === about && notice.text.en === text.en)
  const others = notices.filter(notice => notice !== known)
  const times = [...(known?.times ?? []), performance.now()]
  noticeStore.setState({ notices: [...others, { text, about, times }] })
}

/**
 * Call for each item that was added: it may be one that was refused before, under its name or one of its codes. What
 * was refused only after the item had been scanned or tapped is another one.
 */
export function settleNotice(names: readonly string[], enteredAt: number): void {
  const { notices } = noticeStore.getState()
  const known = names.map(name => name.toLowerCase()) // a short code is found in any case
  const index = notices.findLastIndex(
    ({ about, times }) => known.includes(about.toLowerCase()) && times.some(time => time < enteredAt),
  )
  const notice = notices[index]
  if (!notice) return
  const times = notice.times.slice(1)
  const rest = times.length > 0 ? notices.with(index, { ...notice, times }) : notices.toSpliced(index, 1)
  noticeStore.setState({ notices: rest })
}

/** Keeps in sight that nothing came out of the printer. */
export function keepPrintFailure(message: Label | string, receipt?: Receipt): void {
  const reason = typeof message === 'string' ? { en: message, ar: message } : message
  const { printFailures } = noticeStore.getState()
  const others = printFailures.filter(failure => failure.receipt?.id !== receipt?.id)
  noticeStore.setState({ printFailures: [...others, { reason, receipt }] })
}

/** Call when a receipt was printed after all. */
export function settlePrintFailure(saleId: string): void {
  const { printFailures } = noticeStore.getState()
  const open = printFailures.filter(({ receipt }) => receipt && receipt.id !== saleId)
  if (open.length < printFailures.length) noticeStore.setState({ printFailures: open })
}

export const dismissNotices = (): void => noticeStore.setState({ notices: [], printFailures: [] })

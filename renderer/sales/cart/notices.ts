import { createStore } from 'zustand/vanilla'
import type { Label } from '#renderer/ui/language.ts'

/** Goods that were scanned but not added, a receipt that was not printed. */
interface Notice {
  readonly text: Label
  /** The code, item or invoice that the text is about; empty for none. */
  readonly about: string
}

interface Notices {
  readonly notices: readonly Notice[]
}

/** What somebody at the register has to deal with. It outlives the next scan, the sale and the screen. */
export const noticeStore = createStore<Notices>()(() => ({ notices: [] }))

/** Keeps the notice in sight until it is dismissed. */
export function keepNotice(message: Label | string, about = ''): void {
  const text = typeof message === 'string' ? { en: message, ar: message } : message
  noticeStore.setState(({ notices }) => {
    const isKnown = notices.some(notice => notice.about === about && notice.text.en === text.en)
    return { notices: isKnown ? notices : [...notices, { text, about }] }
  })
}

/** Call when what was refused has succeeded after all. */
export function settleNotice(about: string): void {
  const { notices } = noticeStore.getState()
  const open = notices.filter(notice => notice.about !== about)
  if (open.length < notices.length) noticeStore.setState({ notices: open })
}

export const dismissNotices = (): void => noticeStore.setState({ notices: [] })

import { formatMoney } from '../format-money.ts'
import { type Direction, type Label, shellLabel } from '../label.ts'
import { type Content, html } from './html.ts'
import { type ReceiptLabelKey, receiptLabel } from './labels.ts'

/** How a document says things in its language. */
export interface Wording {
  readonly direction: Direction
  readonly isRtl: boolean
  /** An entry of the label table, or a text of the layout's own. */
  readonly t: (label: ReceiptLabelKey | Label) => string
  /** With the currency; a dash for an absent amount. */
  readonly money: (amount: number | null | undefined) => Content
}

export const DASH = '—'
// not in the monospaced font of its amount, which may have no Arabic
const CURRENCY = { ltr: 'SAR', rtl: html`<span class="currency">ر.س</span>` }

export function wordingFor(direction: Direction = 'ltr'): Wording {
  const t: Wording['t'] = label =>
    typeof label === 'string' ? receiptLabel(label, direction) : shellLabel(label, direction)
  return {
    direction,
    isRtl: direction === 'rtl',
    t,
    money: amount =>
      typeof amount === 'number' ? html`${formatMoney(amount)} ${CURRENCY[direction]}` : DASH,
  }
}

/** Local time with Latin digits in both languages: 07/03/2026 08:05:09. Now, when no time is given. */
export function documentTime(iso: string | null | undefined, precision: 'minute' | 'second'): string {
  const time = iso ? new Date(iso) : new Date()
  const two = (number: number) => String(number).padStart(2, '0')
  const clock = [time.getHours(), time.getMinutes(), ...(precision === 'second' ? [time.getSeconds()] : [])]
  return `${two(time.getDate())}/${two(time.getMonth() + 1)}/${time.getFullYear()} ${clock.map(two).join(':')}`
}

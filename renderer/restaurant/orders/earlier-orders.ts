import type { PlacedBefore, RestaurantOrderDetail } from '#contract/restaurant.ts'
import type { Label } from '#renderer/ui/language.ts'
import { type Advance, advanceOf } from './order-view.ts'

// Orders that may have been made already, because they were placed before a restore or before the till was connected.

export const earlierLabels = {
  hint: {
    en: 'They may have been made already. What is unpaid stays due.',
    ar: 'ربما سبق تحضيرها. ما لم يُدفع منها يبقى مستحقًا.',
  },
  dismissAll: { en: 'Dismiss all', ar: 'إخفاء الكل' },
} satisfies Record<string, Label>

export const PLACED_BEFORE_LABEL: Readonly<Record<PlacedBefore, Label>> = {
  restore: { en: 'Ordered before the data were restored', ar: 'طلبات ما قبل استعادة البيانات' },
  connection: { en: 'Ordered before this till was connected', ar: 'طلبات ما قبل ربط هذا الجهاز' },
}

export const EARLIER = ['restore', 'connection'] as const satisfies readonly PlacedBefore[]

type Placed = Pick<RestaurantOrderDetail, 'placedBefore'>

export const isEarlier = ({ placedBefore }: Placed): boolean => placedBefore !== undefined

/** They stand behind all others. */
export const earlierLast = <Order extends Placed>(orders: readonly Order[]): Order[] =>
  [undefined, ...EARLIER].flatMap(reason => orders.filter(({ placedBefore }) => placedBefore === reason))

/** By which staff take one on like any other. None hands it over: that would sell it. */
export function takeOn({ status }: Pick<RestaurantOrderDetail, 'status'>): Advance | undefined {
  const advance = advanceOf(status, 'kitchen')
  return advance?.steps.includes('completed') ? undefined : advance
}

import type { RestaurantOrderDetail } from '#contract/restaurant.ts'
import type { Label } from '#renderer/ui/language.ts'

type Destination = NonNullable<RestaurantOrderDetail['destination']>

const CAR: Label = { en: 'Car', ar: 'سيارة' }
const TABLE: Label = { en: 'Table', ar: 'طاولة' }
const NAMES_ITSELF = /^\s*(طاولة|table)/i

/** Where an online order goes: a table or a car. */
export function placeOf({ kind, tableName, vehicleNumber }: Omit<Destination, 'orderNumber'>): Label {
  if (kind !== 'dine-in') return numbered(CAR, vehicleNumber)
  if (tableName && NAMES_ITSELF.test(tableName)) return { en: tableName, ar: tableName }
  return numbered(TABLE, tableName)
}

/** On one line with its number. */
const numbered = ({ en, ar }: Label, number: string | number | null): Label =>
  number ? { en: `${en}\u00a0${number}`, ar: `${ar}\u00a0${number}` } : { en, ar }

type Headed = Pick<RestaurantOrderDetail, 'id' | 'tableCode' | 'label' | 'destination'>

/** The kitchen's own label of an online order is Arabic. */
export function headingOf({ id, tableCode, label, destination }: Headed): Label {
  const heading = tableCode ?? label ?? `#${id.slice(-4)}`
  const isTranslated = !tableCode && destination && destination.orderNumber !== null
  return {
    en: isTranslated ? `${placeOf(destination).en} · #${destination.orderNumber}` : heading,
    ar: heading,
  }
}

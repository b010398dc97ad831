/*
 * Turns a business track into one of two modes, and gives each mode its labels and the routes it
 * offers. The track decides: a stored mode is only a copy, to be compared with what the track
 * yields.
 */
import type { BusinessTrack } from '#contract/business-track.ts'
import type { Label } from '#renderer/ui/language.ts'
import type { RouteId } from './route-table.ts'

/** Selects the set of pages; the café track uses 'restaurant'. */
export type BusinessMode = 'retail' | 'restaurant'

export const DEFAULT_BUSINESS_MODE: BusinessMode = 'retail'

/**
 * Only a store has 'products' and 'incoming-orders'. The order here doesn't reach the menu: the
 * routes test expects 'shifts' before 'products', as in the route table.
 */
const RETAIL_ROUTES: readonly RouteId[] = [
  'dashboard',
  'register',
  'incoming-orders',
  'online',
  'voice',
  'products',
  'inventory',
  'purchases',
  'customers',
  'suppliers',
  'returns',
  'cash',
  'accounting',
  'invoices',
  'shifts',
  'reports',
  'users',
  'settings',
  'audit',
  'zatca',
]

/**
 * Only a restaurant has 'orders', 'menu', 'tables' and 'kitchen'; its menu takes the place of
 * 'products'.
 */
const RESTAURANT_ROUTES: readonly RouteId[] = [
  'dashboard',
  'register',
  'orders',
  'menu',
  'inventory',
  'purchases',
  'suppliers',
  'tables',
  'kitchen',
  'online',
  'voice',
  'customers',
  'shifts',
  'cash',
  'accounting',
  'invoices',
  'returns',
  'reports',
  'users',
  'settings',
  'audit',
  'zatca',
]

type BusinessModeConfig = {
  readonly id: BusinessMode
  readonly label: Label
  readonly description: Label
  readonly routes: readonly RouteId[]
}

export const BUSINESS_MODE_CONFIGS: Readonly<Record<BusinessMode, BusinessModeConfig>> = {
  retail: {
    id: 'retail',
    label: { en: 'Retail / Store', ar: 'متجر / بقالة' },
    description: {
      en: 'Barcode, search, inventory, purchases and suppliers',
      ar: 'باركود وبحث ومخزون ومشتريات وموردون',
    },
    routes: RETAIL_ROUTES,
  },
  restaurant: {
    id: 'restaurant',
    label: { en: 'Restaurant / Café', ar: 'مطعم / كافيه' },
    description: { en: 'Menu, orders and kitchen display', ar: 'منيو وطلبات وشاشة مطبخ' },
    routes: RESTAURANT_ROUTES,
  },
}

/**
 * A null track, like any track other than 'cafe', counts as retail.
 */
export const trackToBusinessMode = (track: BusinessTrack | null): BusinessMode =>
  track === 'cafe' ? 'restaurant' : 'retail'

/**
 * A stored null equals neither mode, so a mode that was never saved needs repair too.
 */
export const needsModeRepair = (track: BusinessTrack | null, stored: BusinessMode | null): boolean =>
  stored !== trackToBusinessMode(track)

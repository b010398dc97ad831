/*
 * Maps a path that a phone asks for to one call on ShopViews. Paths that match exactly are looked
 * up first, with their query parameters filled in with defaults. If there is no such list, the
 * first segment picks a kind of record and the rest becomes its id. Results pass through
 * unchanged, so null and undefined keep their separate meanings for the caller.
 */
import type { ShopViews } from './shop-views.ts'

interface Query {
  readonly branchId: string
  readonly range: string
  readonly filter: string
  readonly search: string
}

const LISTS = new Map<string, (shop: ShopViews, query: Query) => Promise<unknown>>([
  ['/branches', shop => shop.branches()],
  ['/overview', (shop, { branchId }) => shop.overview(branchId)],
  ['/sales', (shop, { branchId, range }) => shop.sales(branchId, range)],
  ['/products', (shop, { filter, search }) => shop.products(filter, search)],
  ['/alerts', shop => shop.alerts()],
  ['/customers', shop => shop.customers()],
  ['/report', (shop, { branchId, range }) => shop.report(branchId, range)],
  ['/zatca', shop => shop.zatca()],
])

/** Each is followed by an id. */
const RECORDS = new Map<string, (shop: ShopViews, id: string) => Promise<unknown>>([
  ['/sales/', (shop, id) => shop.sale(id)],
  ['/products/', (shop, id) => shop.product(id)],
  ['/customers/', (shop, id) => shop.customer(id)],
])

/** Reads what the path names: null for a record that doesn't exist, undefined for a path that is no route. */
export async function readShop(
  shop: ShopViews,
  path: string,
  parameters: URLSearchParams,
  ownBranch: string,
): Promise<unknown> {
  // A parameter that is present but empty also gets its default, because of || rather than ??.
  const list = LISTS.get(path)
  if (list)
    return list(shop, {
      branchId: parameters.get('branchId') || ownBranch,
      range: parameters.get('range') || 'today',
      filter: parameters.get('filter') || 'all',
      search: parameters.get('q')?.trim() ?? '',
    })
  // For "/sales/42" the prefix is "/sales/" and the id is "42". A path without a second slash
  // gives an empty prefix, which names no record.
  const prefix = /^\/\w+\//.exec(path)?.[0] ?? ''
  // The id is decoded only if the prefix is known. Malformed percent encoding throws in there,
  // which rejects the promise.
  return RECORDS.get(prefix)?.(shop, decodeURIComponent(path.slice(prefix.length)))
}

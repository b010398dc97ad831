import { type SQL, sql } from 'drizzle-orm'
import { plainText } from '#common/plain-text.ts'
import { toAsciiDigits } from '#common/unicode-text.ts'
import type { ProductListQuery } from '#contract/products.ts'
import { rowsOfPage, where } from '#main/runtime/index.ts'
import { productSearch, products } from '../tables.ts'
import { SELECT_PRODUCTS } from './product-row.ts'

const SORT_COLUMNS: Readonly<Record<ProductListQuery['sortBy'], string>> = {
  name: '"Product"."name"',
  sku: '"Product"."sku"',
  sellingPrice: '"Product"."sellingPriceCents"',
  createdAt: '"Product"."createdAt"',
}
const TEXT = sql`"ProductSearch"."text"`
const TEXT_OF_PRODUCT = sql`
  (SELECT ${productSearch.text} FROM ${productSearch} WHERE ${productSearch.seq} = ${products.seq})`
const BEFORE_BARCODE = '\v'

/** Selects one page. */
export function selectPage(query: ProductListQuery): SQL {
  const { limit, offset } = rowsOfPage(query)
  // find the page's keys first, so that the costly summary columns are read for those rows only
  return sql`${SELECT_PRODUCTS} WHERE "Product"."seq" IN (
    SELECT "Product"."seq" ${matchingProducts(query)}
    ORDER BY ${orderOf(query, TEXT)} LIMIT ${limit} OFFSET ${offset}
  ) ORDER BY ${orderOf(query, TEXT_OF_PRODUCT)}`
}

export const selectCount = (query: ProductListQuery): SQL =>
  sql`SELECT count(*) AS "total" ${matchingProducts(query)}`

/**
 * Case-insensitive. "seq" breaks ties, so that pages neither repeat nor lose a product. What was most likely meant comes
 * first: the product of that SKU, then, by name, what begins with the term.
 */
function orderOf({ search, sortBy, sortDirection: direction }: ProductListQuery, text: SQL): SQL {
  const order = sql.raw(`${SORT_COLUMNS[sortBy]} COLLATE NOCASE ${direction}, "Product"."seq" ${direction}`)
  if (search === '') return order
  const beginning = `\n ${plainText(search)}`
  const isOtherSku = sql`instr(${text}, ${`${beginning}\t`}) = 0`
  return sortBy === 'name'
    ? sql`${isOtherSku}, instr(${text}, ${beginning}) = 0, ${order}`
    : sql`${isOtherSku}, ${order}`
}

function matchingProducts(query: ProductListQuery): SQL {
  const filters = filtersOf(query)
  if (query.search === '') return sql`FROM "Product" ${where(...filters)}`
  // All texts are read: they are small, and no index finds the middle of one. CROSS JOIN pins that plan.
  return sql`
    FROM "ProductSearch" CROSS JOIN "Product" ON "Product"."seq" = "ProductSearch"."seq"
    ${where(sql`(${textMatches(query.search)} OR ${barcodeMatches(query.search)})`, ...filters)}`
}

/** One word is looked for at the beginning of every word, several words anywhere. */
function textMatches(term: string): SQL {
  const text = plainText(term)
  return sql`instr(${TEXT}, ${text.includes(' ') ? text : ` ${text}`}) > 0`
}

/** What is likely a whole barcode must equal one; any other term matches barcodes by prefix. */
function barcodeMatches(term: string): SQL {
  const code = toAsciiDigits(term)
  return /^[0-9A-Za-z-]{4,32}$/.test(code)
    ? sql`"ProductSearch"."id" = (SELECT "productId" FROM "ProductBarcode" WHERE "barcode" = ${code})`
    : sql`instr(${TEXT}, ${BEFORE_BARCODE + code.toLowerCase()}) > 0`
}

function filtersOf({ status, itemKind, categoryId, brandId }: ProductListQuery): SQL[] {
  const filters: SQL[] = []
  if (status !== 'all') filters.push(sql`"isActive" = ${Number(status === 'active')}`)
  if (itemKind !== 'all') filters.push(sql`"itemKind" = ${itemKind}`)
  if (categoryId !== null) filters.push(sql`"categoryId" = ${categoryId}`)
  if (brandId !== null) filters.push(sql`"brandId" = ${brandId}`)
  return filters
}

/** A name, the SKU or a barcode contains the text. */
export const productMentions = (text: string): SQL => sql`instr(${TEXT_OF_PRODUCT}, ${plainText(text)}) > 0`

/** A name or the SKU contains the text. */
export function productContains(text: string): SQL {
  const found = sql`instr(${TEXT_OF_PRODUCT}, ${plainText(text)})`
  return sql`(${found} > 0 AND ${found} < instr(${TEXT_OF_PRODUCT}, ${BEFORE_BARCODE}))`
}

import { eq, type SQL, sql } from 'drizzle-orm'
import type { SQLiteColumn } from 'drizzle-orm/sqlite-core'
import type { ProductListQuery } from '#contract/products.ts'
import { contains, rowsOfPage, startsWith, where } from '#main/runtime/index.ts'
import { productBarcodes, products } from '../tables.ts'
import { SELECT_PRODUCTS } from './product-row.ts'

const SEARCHED_TEXTS = [products.sku, products.name, products.nameAr]
const LAST_CHARACTER = '\u{10ffff}'
/** Above this many matches, scanning the products in list order is faster than collecting and sorting matches. */
const MANY_MATCHES = 5000

const SORT_COLUMNS: Readonly<Record<ProductListQuery['sortBy'], string>> = {
  name: '"Product"."name"',
  sku: '"Product"."sku"',
  sellingPrice: '"Product"."sellingPriceCents"',
  createdAt: '"Product"."createdAt"',
}

/** One word is looked for at the beginning of a text, several words anywhere in it. */
const isPrefixProductSearch = (term: string): boolean => !term.includes(' ')

/** Such a term must equal a barcode; any other term matches barcodes by prefix. */
const isLikelyBarcodeSearch = (term: string): boolean => /^[0-9A-Za-z-]{4,32}$/.test(term)

/** Case-insensitive. "seq" breaks ties, so that pages neither repeat nor lose a product. */
const buildOrderBy = ({ sortBy, sortDirection: direction }: ProductListQuery): SQL =>
  sql.raw(`${SORT_COLUMNS[sortBy]} COLLATE NOCASE ${direction}, "Product"."seq" ${direction}`)

/** Selects one page; `total`, the number of matches, decides which query is used. */
export function selectPage(query: ProductListQuery, total: number): SQL {
  const { limit, offset } = rowsOfPage(query)
  const order = buildOrderBy(query)
  const matching =
    query.search !== '' && total > MANY_MATCHES ? productsInOrder(query) : matchingProducts(query)
  // find the page's keys first, so that the costly summary columns are read for those rows only
  return sql`${SELECT_PRODUCTS} WHERE "Product"."seq" IN (
    ${matching} ORDER BY ${order} LIMIT ${limit} OFFSET ${offset}
  ) ORDER BY ${order}`
}

export const selectCount = (query: ProductListQuery): SQL =>
  sql`SELECT count(*) AS "total" FROM (${matchingProducts(query)})`

/** Selects the "seq" of every matching product; an ORDER BY may be appended. */
function matchingProducts(query: ProductListQuery): SQL {
  const { search: term, sortBy } = query
  const filters = filtersOf(query)
  if (term === '') return sql`SELECT "seq" FROM "Product" ${where(...filters)}`

  // One subquery per searched column, each on its own index, which mostly covers it. INDEXED BY and CROSS JOIN pin
  // the plan: SQLite would sometimes scan all products of a category.
  const columns = sql.raw(`"Product"."seq", ${SORT_COLUMNS[sortBy]}`)
  const matches = SEARCHED_TEXTS.map(
    column =>
      sql`SELECT ${columns} FROM "Product" ${indexOn(column.name)} ${where(textMatches(column, term), ...filters)}`,
  )
  matches.push(sql`
    SELECT ${columns} FROM "ProductBarcode" CROSS JOIN "Product" ON "Product"."id" = "productId"
    ${where(barcodeMatches(term), ...filters)}`)
  return sql`SELECT "seq" FROM (${sql.join(matches, sql` UNION ALL `)}) AS "Product" GROUP BY "seq"`
}

/** The same matches, found by scanning in list order: with many matches, a page fills quickly. */
function productsInOrder(query: ProductListQuery): SQL {
  const { search: term, sortBy } = query
  const matches = SEARCHED_TEXTS.map(column => textMatches(column, term))
  matches.push(sql`EXISTS (
    SELECT 1 FROM "ProductBarcode" WHERE "productId" = "Product"."id" AND ${barcodeMatches(term)}
  )`)
  const index = sortBy === 'name' || sortBy === 'sku' ? indexOn(sortBy) : sql``
  const isMatch = sql`(${sql.join(matches, sql` OR `)})`
  return sql`SELECT "seq" FROM "Product" ${index} ${where(isMatch, ...filtersOf(query))}`
}

const indexOn = (column: string): SQL => sql.raw(`INDEXED BY "Product_${column}_idx"`)

const textMatches = (column: SQLiteColumn, term: string): SQL =>
  isPrefixProductSearch(term) ? textBegins(column, term) : contains(column, term)

const barcodeMatches = (term: string): SQL =>
  isLikelyBarcodeSearch(term) ? eq(productBarcodes.barcode, term) : barcodeBegins(term)

function filtersOf({ status, itemKind, categoryId, brandId }: ProductListQuery): SQL[] {
  const filters: SQL[] = []
  if (status !== 'all') filters.push(sql`"isActive" = ${Number(status === 'active')}`)
  if (itemKind !== 'all') filters.push(sql`"itemKind" = ${itemKind}`)
  if (categoryId !== null) filters.push(sql`"categoryId" = ${categoryId}`)
  if (brandId !== null) filters.push(sql`"brandId" = ${brandId}`)
  return filters
}

// a range instead of LIKE, which can't use an index with a bound parameter
const textBegins = (column: SQLiteColumn, term: string): SQL =>
  sql`${column} >= ${term} COLLATE NOCASE AND ${column} < ${term + LAST_CHARACTER} COLLATE NOCASE`

// the barcode index is case-sensitive with capitals first, so the range runs from upper to lower case
const barcodeBegins = (term: string): SQL => sql`
  "barcode" >= ${term.toUpperCase()} AND "barcode" < ${term.toLowerCase() + LAST_CHARACTER}
  AND ${startsWith(productBarcodes.barcode, term)}`

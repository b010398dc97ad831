import { type SQL, sql } from 'drizzle-orm'
import { plainText } from '#common/plain-text.ts'
import { asOneWord, searchTerm } from '#common/search-text.ts'
import { toAsciiDigits } from '#common/unicode-text.ts'
import type { ProductListQuery } from '#contract/products.ts'
import { type Reader, rowsOfPage, where } from '#main/runtime/index.ts'
import { productSearch, products } from '../tables.ts'
import { allOf, begins, equals, FROM_FOUND, isFound, type WordQuery, without } from './word-index.ts'

const SORT_COLUMNS: Readonly<Record<ProductListQuery['sortBy'], string>> = {
  name: '"Product"."name"',
  sku: '"Product"."sku"',
  sellingPrice: '"Product"."sellingPriceCents"',
  createdAt: '"Product"."createdAt"',
}

/** The ids of one page, and how many products match in all. */
export function findPage(db: Reader, query: ProductListQuery): { ids: string[]; total: number } {
  const { limit, offset } = rowsOfPage(query)
  const ids: string[] = []
  let total = 0
  for (const group of groupsOf(query)) {
    const skipped = Math.max(0, offset - total)
    const wanted = limit - ids.length
    const found =
      wanted > 0 ? idsOf(db, sql`${group} ${orderOf(query)} LIMIT ${wanted} OFFSET ${skipped}`) : []
    ids.push(...found)
    // a group that doesn't fill the page needn't be counted
    const isWhole = found.length < wanted && (found.length > 0 || skipped === 0)
    total += isWhole ? skipped + found.length : countOf(db, group)
  }
  return { ids, total }
}

const idsOf = (db: Reader, group: SQL): string[] =>
  db.all<{ id: string }>(sql`SELECT "Product"."id" ${group}`).map(({ id }) => id)

const countOf = (db: Reader, group: SQL): number =>
  db.get<{ total: number }>(sql`SELECT count(*) AS "total" ${group}`).total

/** Case-insensitive. "seq" breaks ties, so that pages neither repeat nor lose a product. */
const orderOf = ({ sortBy, sortDirection: direction }: ProductListQuery): SQL =>
  sql.raw(`ORDER BY ${SORT_COLUMNS[sortBy]} COLLATE NOCASE ${direction}, "Product"."seq" ${direction}`)

/**
 * The matches (FROM and WHERE), each product in one group. What was most likely meant comes first: the product of that
 * barcode, SKU or whole name, then, by name, what begins with the term.
 */
function groupsOf(query: ProductListQuery): SQL[] {
  const { search, sortBy } = query
  const filters = filtersOf(query)
  const name = asOneWord(plainText(search))
  if (name === '') return [sql`FROM "Product" ${where(...filters)}`]

  const isNamed = equals('names', name)
  const isFirst = sortBy === 'name' ? begins('names', name) : isNamed
  const { words, condition } = mentions(search)
  const groups = [
    [isFound(isNamed)],
    ...(isFirst === isNamed ? [] : [[isFound(without(isFirst, isNamed))]]),
    [isFound(without(words, isFirst)), condition],
  ]
  const barcode = toAsciiDigits(search)
  if (!isWholeBarcode(barcode)) return groups.map(group => sql`${FROM_FOUND} ${where(...group, ...filters)}`)

  const owner = sql`(SELECT "productId" FROM "ProductBarcode" WHERE "barcode" = ${barcode})`
  return [
    sql`FROM "Product" ${where(sql`"Product"."id" = ${owner}`, ...filters)}`,
    ...groups.map(
      group => sql`${FROM_FOUND} ${where(...group, sql`"Product"."id" IS NOT ${owner}`, ...filters)}`,
    ),
  ]
}

/** One word is looked for at the beginning of every word, several words anywhere. */
function mentions(search: string): { words: WordQuery; condition?: SQL } {
  const term = searchTerm(search)
  const [first = '', ...more] = term.split(' ')
  const last = more.pop()
  if (last !== undefined) {
    // the first of several words may be the end of a longer one, which the index doesn't know
    const words = allOf(...more.map(word => equals('text', word)), begins('text', last))
    return { words, condition: eachContains(search) }
  }
  return { words: begins(isWholeBarcode(toAsciiDigits(search)) ? 'text' : '{text barcodes}', first) }
}

/** Such a term must equal a barcode; any other one matches barcodes by prefix. */
const isWholeBarcode = (term: string): boolean => /^[0-9A-Za-z-]{4,32}$/.test(term)

function filtersOf({ status, itemKind, categoryId, brandId }: ProductListQuery): SQL[] {
  const filters: SQL[] = []
  if (status !== 'all') filters.push(sql`"isActive" = ${Number(status === 'active')}`)
  if (itemKind !== 'all') filters.push(sql`"itemKind" = ${itemKind}`)
  if (categoryId !== null) filters.push(sql`"categoryId" = ${categoryId}`)
  if (brandId !== null) filters.push(sql`"brandId" = ${brandId}`)
  return filters
}

const { seq, text, barcodes } = productSearch
const holds = (typed: string): SQL => sql`instr(${text}, ${searchTerm(typed)}) > 0`
const isAmong = (condition: SQL): SQL =>
  sql`${products.seq} IN (SELECT ${seq} FROM ${productSearch} WHERE ${condition})`

/** A name or the SKU contains the text. All texts are read, in one pass. */
export const productContains = (typed: string): SQL => isAmong(holds(typed))

/** The `seq` of every product of which a name or the SKU contains the text. */
export function productsContaining(db: Reader, typed: string): ReadonlySet<number> {
  const { list } = db.get<{ list: string }>(
    sql`SELECT json_group_array(${seq}) AS "list" FROM ${productSearch} WHERE ${holds(typed)}`,
  )
  return new Set(JSON.parse(list))
}

/** The same for a query that looks at few products: it reads the text of each. */
export const eachContains = (typed: string): SQL =>
  sql`EXISTS (SELECT 1 FROM ${productSearch} WHERE ${seq} = ${products.seq} AND ${holds(typed)})`

/** A name, the SKU or a barcode contains the text. */
export const productMentions = (typed: string): SQL =>
  isAmong(sql`(${holds(typed)} OR instr(${barcodes}, ${plainText(typed)}) > 0)`)

/** The main or the Arabic name is this one, however both are spelled. */
export function productIsNamed(name: string): SQL {
  const plain = plainText(name)
  if (plain === '') return sql`FALSE`
  return sql`(
    ${products.seq} IN (SELECT "rowid" FROM "ProductWord" WHERE ${isFound(equals('names', asOneWord(plain)))})
    AND ${plain} IN (plain_text("name"), plain_text(arabic_name("nameAr", "description"))))`
}

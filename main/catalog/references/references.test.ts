/*
 * Runs the unit, brand and category requests against a test shop, and checks both the answers and
 * the rows they leave in the audit and outbox tables. The shared naming rules run once per kind
 * through a table of cases; the rules of units and categories have tests of their own. Each test
 * opens a shop for itself and builds its records through requests.
 */
import { eq, sql } from 'drizzle-orm'
import { expect, test } from 'vitest'
import { type Db, syncEvents } from '#main/runtime/index.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { openTestShop } from '#main/testing/test-shop.ts'

/**
 * Gives the audit rows of one record in writing order, with the JSON parsed. A null `before`, as
 * on creation, is passed through instead of parsed.
 */
const auditOf = (db: Db, entityId: string) =>
  db
    .all<{ action: string; entity: string; before: string | null; after: string }>(sql`
      SELECT "action", "entity", "oldValueJson" AS "before", "newValueJson" AS "after"
      FROM "AuditLog" WHERE "entityId" = ${entityId} ORDER BY "seq"`)
    .map(({ action, entity, before, after }) => [
      action,
      entity,
      before && JSON.parse(before),
      JSON.parse(after),
    ])

const invalid = (message: string, field?: string) => ({ code: 'VALIDATION_FAILED', message, field })
const notFound = (message: string) => ({ code: 'AUTH_NOT_FOUND', message })

// `also` holds the column that a kind has besides its name, with a value to send in create and
// update.
test.each([
  { list: 'brands', noun: 'brand', entity: 'Brand', idField: 'brandId', also: {} },
  { list: 'categories', noun: 'category', entity: 'Category', idField: 'categoryId', also: { code: 'C-1' } },
  { list: 'units', noun: 'unit', entity: 'Unit', idField: 'unitId', also: { symbol: 'L/2' } },
] as const)(
  '$list: names are unique, and every change writes an audit record',
  async ({ list, noun, entity, idField, also }) => {
    const { db, request } = await openTestShop()
    const taken = invalid(`That ${noun} name is already in use.`, 'name')
    const missing = notFound(`The requested ${noun} was not found.`)

    const first = await request(`${list}:create`, { name: '  Half  ', ...also })
    expect(first).toMatchObject({ name: 'Half', isActive: true, productCount: 0, ...also })
    // The trailing space is trimmed, so this is the name `Half` again. The symbol differs, so a
    // unit fails on its name alone.
    await expect(request(`${list}:create`, { name: 'Half ', symbol: 'x' })).rejects.toMatchObject(taken)
    // Differs from the first record only in case, for the name and for a unit's symbol, and is
    // accepted.
    const other = await request(`${list}:create`, { name: 'half', symbol: 'l/2' })
    // Sends `also` each time, because an update without a code would clear the category's.
    const rename = (id: string, name: string) => request(`${list}:update`, { ...also, [idField]: id, name })
    // For a unit, the symbol `L/2` is taken as well; the name is checked first, so the name is
    // what gets reported.
    await expect(rename(other.id, 'Half')).rejects.toMatchObject(taken)
    // A record may be saved under its own name, and that still writes an audit record.
    expect(await rename(first.id, 'Half')).toMatchObject({ name: 'Half', ...also })
    await rename(first.id, 'Whole')
    await expect(rename('none', 'Third')).rejects.toMatchObject(missing)

    await expect(request(`${list}:disable`, 'none')).rejects.toMatchObject(missing)
    expect(await request(`${list}:disable`, first.id)).toMatchObject({ isActive: false })
    expect(await request(`${list}:list`, { status: 'disabled' })).toMatchObject([{ name: 'Whole' }])
    expect(await request(`${list}:enable`, first.id)).toMatchObject({ isActive: true })

    // Updates record the symbol of a unit, but not the code of a category.
    const symbol = noun === 'unit' ? also : {}
    expect(auditOf(db, first.id)).toEqual([
      [`${noun}.create`, entity, null, { name: 'Half', ...also }],
      [`${noun}.update`, entity, { name: 'Half', ...symbol }, { name: 'Half', ...symbol }],
      [`${noun}.update`, entity, { name: 'Half', ...symbol }, { name: 'Whole', ...symbol }],
      [`${noun}.disable`, entity, { isActive: true }, { isActive: false }],
      [`${noun}.enable`, entity, { isActive: false }, { isActive: true }],
    ])
  },
)

test('a list counts every product, and is searched and sorted case-insensitively', async () => {
  const { request } = await openTestShop()
  const ids: Record<string, string> = {}
  for (const name of ['cedar', 'Birch', 'شاي', 'ash', '100%'])
    ids[name] = (await request('brands:create', { name })).id
  // Found by its symbol `pc`; the name `Piece` doesn't contain the search.
  const [piece] = await request('units:list', { search: 'PC' })
  const unit = { unitId: piece?.id }
  await createProduct({ request }, { ...unit, brandId: ids.ash })
  await createProduct({ request }, { ...unit, brandId: ids.ash, isActive: false })
  // Has no brand, so it counts for the unit but for no brand.
  await createProduct({ request }, unit)
  await request('brands:disable', ids.ash)

  const listed = async (query: object) =>
    (await request('brands:list', query)).map(brand => [brand.name, brand.productCount])
  // A blank search filters nothing. `ash` comes last because it is disabled, and its 2 includes
  // the inactive product.
  expect(await listed({ search: '  ' })).toEqual([
    ['100%', 0],
    ['Birch', 0],
    ['cedar', 0],
    ['شاي', 0],
    ['ash', 2],
  ])
  expect(await listed({ status: 'disabled' })).toEqual([['ash', 2]])
  expect(await listed({ status: 'active', search: 'C' })).toEqual([
    ['Birch', 0],
    ['cedar', 0],
  ])
  // The search has a vowel mark and a different final letter than the stored name, and still
  // matches.
  expect(await listed({ search: 'شَاى' })).toEqual([['شاي', 0]])
  // `%` is matched literally; as a wildcard it would return all five brands.
  expect(await listed({ search: '%' })).toEqual([['100%', 0]])
  expect(await request('units:list', { search: 'PC' })).toMatchObject([{ name: 'Piece', productCount: 3 }])
})

test('a unit has a unique symbol, and stays active while products use it', async () => {
  const { request } = await openTestShop()
  // The list is sorted by name, so Box and Kilogram come first, not Piece as in the order of
  // creation.
  const [box, kilogram] = await request('units:list', {})
  const taken = invalid('That unit symbol is already in use.', 'symbol')
  await expect(request('units:create', { name: 'Carton', symbol: ' box ' })).rejects.toMatchObject(taken)
  const renamed = { unitId: kilogram?.id, name: 'Kilogram', symbol: 'box' }
  await expect(request('units:update', renamed)).rejects.toMatchObject(taken)
  expect(await request('units:create', { name: 'Small liter', symbol: 'l' })).toMatchObject({ symbol: 'l' })

  // An inactive product is enough to keep the unit from being disabled.
  await createProduct({ request }, { unitId: box?.id, isActive: false })
  await expect(request('units:disable', box?.id)).rejects.toMatchObject(
    invalid('Units assigned to products cannot be disabled.'),
  )
  expect(await request('units:enable', box?.id)).toMatchObject({ isActive: true, productCount: 1 })
})

test('a category needs an active parent, and every change writes an outbox event', async () => {
  const { db, request } = await openTestShop()
  const drinks = await request('categories:create', { name: 'Drinks' })
  const tea = await request('categories:create', { name: 'Tea', code: 'T', parentId: drinks.id })
  await request('categories:disable', drinks.id)
  for (const parentId of [drinks.id, 'none'])
    await expect(request('categories:create', { name: 'Coffee', parentId })).rejects.toMatchObject(
      notFound('The selected parent category was not found.'),
    )

  const update = (changes: object) =>
    request('categories:update', { categoryId: tea.id, name: 'Tea', ...changes })
  // The disabled parent is accepted on update, and the code `T` is cleared because none was sent.
  expect(await update({ parentId: drinks.id })).toMatchObject({ code: null, parentId: drinks.id })
  await expect(update({ parentId: tea.id })).rejects.toMatchObject(
    invalid('A category cannot be its own parent.', 'parentId'),
  )
  await expect(update({ parentId: 'none' })).rejects.toMatchObject(
    notFound('The requested record was not found.'),
  )
  expect(await update({ code: 'T2' })).toMatchObject({ code: 'T2', parentId: null })
  await request('categories:disable', tea.id)

  const events = db.select().from(syncEvents).where(eq(syncEvents.entityId, tea.id)).orderBy(syncEvents.seq)
  const known = { id: tea.id, name: 'Tea', code: null, parentId: null, isActive: true }
  // Four events for the creation, two accepted updates and the disabling; the two refused updates
  // leave none.
  expect(
    events.all().map(event => [event.entityType, event.operation, JSON.parse(event.payloadJson)]),
  ).toEqual([
    ['category', 'created', { ...known, code: 'T', parentId: drinks.id }],
    ['category', 'updated', { ...known, parentId: drinks.id }],
    ['category', 'updated', { ...known, code: 'T2' }],
    ['category', 'updated', { ...known, code: 'T2', isActive: false }],
  ])
})

test('a category is rolled back when its outbox event cannot be written', async () => {
  const { db, request } = await openTestShop()
  // Makes the last write of the creation fail, after the category and its audit row are written.
  db.execute('DROP TABLE "SyncEvent"')
  await expect(request('categories:create', { name: 'Tea' })).rejects.toThrow()
  expect(await request('categories:list', {})).toEqual([])
  expect(db.get(sql`SELECT count(*) AS "total" FROM "AuditLog" WHERE "entity" = 'Category'`)).toEqual({
    total: 0,
  })
})

test('a shop gets the default units once', async () => {
  const { db, catalog, request } = await openTestShop()
  const symbols = () => db.all(sql`SELECT "name", "symbol", "isActive" FROM "Unit" ORDER BY "seq"`)
  // Raw SQL returns the flag as SQLite stores it, the integer 1.
  const active = { isActive: 1 }
  expect(symbols()).toEqual([
    { name: 'Piece', symbol: 'pc', ...active },
    { name: 'Kilogram', symbol: 'kg', ...active },
    { name: 'Liter', symbol: 'L', ...active },
    { name: 'Box', symbol: 'box', ...active },
  ])
  for (const unit of await request('units:list', {})) await request('units:disable', unit.id)
  // All four units are disabled by now, but they still count, so nothing is added.
  catalog.seed.seedDefaults()
  expect(symbols()).toHaveLength(4)
})

/*
 * Exercises the supplier channels through requests, with a newly opened shop for each test. The
 * database handle is used directly to set up balances, disabled suppliers and damaged profiles,
 * and to check stored values and audit records that the answers do not show.
 */
import { eq } from 'drizzle-orm'
import { expect, test } from 'vitest'
import { emptySupplierProfile } from '#contract/suppliers.ts'
import { auditLogs } from '#main/access/tables.ts'
import { findRow, updateRow } from '#main/runtime/index.ts'
import { auditTrail } from '#main/testing/test-audit.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { suppliers } from '../tables.ts'
import { readSupplierSnapshot } from './supplier-record.ts'

test('an update replaces phone and e-mail, keeps an absent profile and product list, and is audited', async () => {
  const shop = await openTestShop()
  const { db, request } = shop
  const [tea, milk] = [await createProduct(shop), await createProduct(shop)]
  // The padded name, blank e-mail, lower-case country and repeated product are deliberate: the
  // answer below must have them trimmed, nulled, upper-cased and reduced to one.
  const created = await request('suppliers:create', {
    name: ' Gulf Foods ',
    phone: '0501',
    email: ' ',
    profile: { vatStatus: 'registered', country: 'ae', vatNumber: '100' },
    productIds: [milk, tea, milk],
  })
  const { id } = created
  expect(created).toEqual({
    id,
    supplierNumber: `SUP-${id.slice(0, 12).toUpperCase()}`,
    name: 'Gulf Foods',
    phone: '0501',
    email: null,
    profile: { ...emptySupplierProfile(), vatStatus: 'registered', country: 'AE', vatNumber: '100' },
    productIds: [milk, tea],
    attachments: [],
    balance: 0,
    isActive: true,
    createdAt: expect.any(String),
  })

  const update = (fields: object) => request('suppliers:update', { supplierId: id, name: 'Gulf', ...fields })
  // No phone is sent, so it becomes null, while the profile and product list still equal those of
  // the created card.
  expect(await update({ email: 'a@b' })).toEqual({ ...created, name: 'Gulf', phone: null, email: 'a@b' })
  // The update carried no profile, so the tax identity derived at creation must survive.
  expect(findRow(db, suppliers, id)?.taxIdentity).toBe('AE:100')
  expect(await update({ productIds: [tea] })).toMatchObject({ productIds: [tea] })
  // An empty profile is still a profile: it replaces the stored one with defaults, and an empty
  // product list removes the last link.
  expect(await update({ profile: {}, productIds: [] })).toMatchObject({
    profile: emptySupplierProfile(),
    productIds: [],
  })
  expect(findRow(db, suppliers, id)?.taxIdentity).toBeNull()
  // Disabling twice must succeed both times; the trail below then holds a single disable record.
  for (const channel of ['suppliers:disable', 'suppliers:disable', 'suppliers:enable'] as const)
    expect(await request(channel, id)).toMatchObject({ isActive: channel === 'suppliers:enable' })

  // Names are recorded as trimmed, and enabling or disabling records no new value.
  expect(auditTrail(db, eq(auditLogs.entity, 'Supplier'))).toEqual([
    ['supplier.create', 'Supplier', id, { name: 'Gulf Foods' }],
    ...Array(3).fill(['supplier.update', 'Supplier', id, { name: 'Gulf' }]),
    ['supplier.disable', 'Supplier', id, null],
    ['supplier.enable', 'Supplier', id, null],
  ])
})

test('suppliers made one after the other get different numbers, and a long list is whole', async () => {
  const { request } = await openTestShop()
  // Fifty suppliers span three slices of the list, of 20, 20 and 10, so a lost slice would show as
  // fewer numbers. Equal names make sure the numbers don't depend on them.
  await Promise.all(Array.from({ length: 50 }, () => request('suppliers:create', { name: 'Twin' })))
  const all = await request('suppliers:list', {})
  expect(new Set(all.map(supplier => supplier.supplierNumber)).size).toBe(50)
})

test('the list searches name, phone and e-mail, and the report counts what active suppliers are owed', async () => {
  const { db, request } = await openTestShop()
  for (const [name, fields, balanceCents, isActive] of [
    ['dates', { phone: '0555' }, 10_000, true],
    ['مؤسسة 100%', {}, 5000, false],
    ['Eggs', { email: 'dates@farm' }, -2550, true],
    ['Bread', {}, 0, true],
  ] as const) {
    const { id } = await request('suppliers:create', { name, ...fields })
    // Written directly, because a new supplier starts active with a zero balance.
    db.transaction(tx => updateRow(tx, suppliers, id, { balanceCents, isActive }))
  }
  // A blank search filters nothing, and without a status only active suppliers are listed. Eggs
  // matches "DATE" through its e-mail. Arabic-Indic digits find the phone 0555, and a variant
  // Arabic spelling finds the stored name. The percent sign must match literally; as a wildcard it
  // would return all four.
  for (const [query, names] of [
    [{ search: '  ' }, ['Bread', 'dates', 'Eggs']],
    [{ status: 'all' }, ['Bread', 'dates', 'Eggs', 'مؤسسة 100%']],
    [{ status: 'disabled' }, ['مؤسسة 100%']],
    [{ search: 'DATE' }, ['dates', 'Eggs']],
    [{ search: '55' }, ['dates']],
    [{ search: 'موسسه', status: 'all' }, ['مؤسسة 100%']],
    [{ search: '٥٥' }, ['dates']],
    [{ search: '%', status: 'all' }, ['مؤسسة 100%']],
  ])
    expect((await request('suppliers:list', query)).map(({ name }) => name)).toEqual(names)
  // The active balances of 10,000, -2,550 and 0 cents add up to 7,450, or 74.5. The disabled
  // supplier's 5,000 is left out, and only the first balance is above zero.
  expect(await request('suppliers:report')).toEqual({
    supplierCount: 4,
    activeCount: 3,
    totalOutstanding: 74.5,
    suppliersWithBalance: 1,
  })
})

test('a product that does not exist fails the whole card', async () => {
  const shop = await openTestShop()
  const { request } = shop
  const supplier = await request('suppliers:create', { name: 'A', productIds: [await createProduct(shop)] })
  for (const channel of ['suppliers:create', 'suppliers:update'] as const)
    await expect(
      request(channel, { supplierId: supplier.id, name: 'B', productIds: ['nothing'] }),
    ).rejects.toMatchObject({ code: 'VALIDATION_FAILED' })
  // The list still holds just the first card, unchanged: the failed create added no supplier, and
  // the failed update kept neither the new name nor the new links.
  expect(await request('suppliers:list', {})).toEqual([supplier])
})

test('an unknown supplier is not found', async () => {
  const { request } = await openTestShop()
  // The channel is also passed as the assertion's message, so a failure tells which one broke.
  for (const [channel, payload] of [
    ['suppliers:get', 'nobody'],
    ['suppliers:disable', 'nobody'],
    ['suppliers:statement', 'nobody'],
    ['suppliers:update', { supplierId: 'nobody', name: 'A' }],
    ['suppliers:purchase-history', { supplierId: 'nobody' }],
  ] as const)
    await expect(request(channel, payload), channel).rejects.toMatchObject({
      code: 'AUTH_NOT_FOUND',
      message: 'The requested supplier was not found.',
    })
})

// The texts are cut-off JSON, valid JSON that is not an object, and an object with too few fields
// to pass as a profile. As a snapshot, each lacks the id and name without which the reader returns
// null.
test.each(['{"city":', 'null', '{"vatStatus":"registered"}'])(
  'the stored text %s is neither a profile nor a snapshot, and fails no list',
  async json => {
    const { db, request } = await openTestShop()
    const supplier = await request('suppliers:create', { name: 'A' })
    db.transaction(tx => updateRow(tx, suppliers, supplier.id, { profileJson: json }))
    // toEqual treats an undefined field as absent, so a supplier with an unreadable profile equals
    // one created without a profile.
    expect(await request('suppliers:list', {})).toEqual([supplier])
    expect(readSupplierSnapshot(json)).toBeNull()
  },
)

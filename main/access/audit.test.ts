/*
 * Writes changes straight into the audit trail and reads them back through the `audit:list`
 * request, to check redaction, the actor's name, search, filters and paging. The expected lists
 * run from the newest record to the oldest, the reverse of how the changes are written.
 */
import { expect, test } from 'vitest'
import { openTestShop } from '#main/testing/test-shop.ts'
import { type Change, recordChange } from './record-change.ts'
import { SYSTEM_USER } from './system-user.ts'

async function shopWithTrail(...changes: Partial<Change>[]) {
  const shop = await openTestShop({ staff: { Owner: 'administrator' } })
  const owner = await shop.request('auth:me')
  // The change is spread last, so it can replace the defaults, also with an actor of null.
  shop.db.transaction(tx => {
    for (const change of changes)
      recordChange(tx, { actor: owner, action: 'user.update', entity: 'X', ...change })
  })
  return shop
}

test('the audit trail redacts secrets at any depth and names the actor', async () => {
  // A field's name decides, whatever its case: "saltShaker" loses its whole object, while "price"
  // beside it stays.
  const { request } = await shopWithTrail(
    {
      oldValue: { name: 'Tea', TokenHash: 'abc', lines: [{ price: 1, saltShaker: { deep: true } }, null] },
      metadata: { source: 'import' },
    },
    { actor: SYSTEM_USER, entityId: 'x1', newValue: ['not', 'an', 'object'] },
  )
  const { items } = await request('audit:list', {})
  // The second change comes first. Its new value is an array, not an object, and reads as null.
  expect(items).toMatchObject([
    { actorDisplayName: null, entityId: 'x1', oldValue: null, newValue: null },
    {
      actorDisplayName: 'Owner',
      oldValue: {
        name: 'Tea',
        TokenHash: '[redacted]',
        lines: [{ price: 1, saltShaker: '[redacted]' }, null],
      },
    },
  ])
  // The metadata of the first change is not part of the answer.
  expect(JSON.stringify(items)).not.toContain('import')
})

test('the audit trail is searched literally and filtered by category, entity and time', async () => {
  const { request } = await shopWithTrail(
    { action: 'sale.complete', entity: 'Sale', entityId: '100%' },
    { action: 'customer.payment', entity: 'Customer', entityId: '1000' },
    { action: 'customer.update', entity: 'Customer', actor: null },
    { action: 'backup.settings.update', entity: 'Backup', actor: null },
    { action: 'backup.create', entity: 'Backup', actor: null },
  )
  const found = async (query: object) => {
    const { items, total } = await request('audit:list', query)
    return [total, ...items.map(item => item.action)]
  }
  // As a wildcard, the percent sign would also find "1000".
  expect(await found({ search: '0%' })).toEqual([1, 'sale.complete'])
  // Matches the display name "Owner" regardless of case, and so the two changes that kept the
  // default actor.
  expect(await found({ search: 'own' })).toEqual([2, 'customer.payment', 'sale.complete'])
  expect(await found({ category: 'sale' })).toEqual([2, 'customer.payment', 'sale.complete'])
  expect(await found({ category: 'settings' })).toEqual([1, 'backup.settings.update'])
  // A search of blanks filters nothing.
  expect(await found({ entity: 'Customer', search: ' ' })).toEqual([2, 'customer.update', 'customer.payment'])
  // Five records in pages of two: the second page holds the third and fourth newest. The total of
  // 5 also shows that preparing the shop added no records.
  expect(await found({ page: 2, pageSize: 2 })).toEqual([5, 'customer.update', 'customer.payment'])
  expect(await found({ dateFrom: '2999-01-01T00:00Z' })).toEqual([0])
  expect((await found({ dateFrom: '2020-01-01T00:00Z', dateTo: '2999-01-01T00:00:00Z' }))[0]).toBe(5)
})

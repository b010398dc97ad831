/*
 * Exercises the modifier channels against a test shop, from request to database and audit log. The
 * first test follows one group through creation, replacement, a refused save and the loss of its
 * options, then checks the list order. The second follows a product's links while one of its
 * groups is switched off and on again.
 */
import { sql } from 'drizzle-orm'
import { expect, test } from 'vitest'
import type { Db } from '#main/runtime/index.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { openTestShop } from '#main/testing/test-shop.ts'

/**
 * The entry for creating the product is left out, so that only modifier changes remain.
 */
const auditOf = (db: Db, entityId: string) =>
  db.all(sql`
    SELECT "action", "entity", "newValueJson" AS "value" FROM "AuditLog"
    WHERE "entityId" = ${entityId} AND "action" <> 'product.create' ORDER BY "seq"`)

test('a group is saved whole, with new options each time', async () => {
  const { db, request } = await openTestShop()
  const large = { name: ' Large ', nameAr: 'كبير', price: 2.5, sortOrder: 2 }
  const size = { name: ' Size ', nameAr: ' ', selectionType: 'single', required: true, maxSelect: 1 }
  // Small has no sortOrder and comes first with 0. Large and Huge share 2 and keep the order they
  // were given in. The price 1.005 has to round up to 1.01, though its binary value lies just
  // below.
  const options = [large, { name: 'Huge', price: 1.005, sortOrder: 2 }, { name: 'Small', isActive: false }]
  const saved = await request('modifiers:save-group', { ...size, options })
  expect(saved).toMatchObject({ ...size, name: 'Size', nameAr: null, sortOrder: 0, isActive: true })
  expect(saved.options).toMatchObject([
    { name: 'Small', nameAr: null, price: 0, isActive: false },
    { name: 'Large', nameAr: 'كبير', price: 2.5, isActive: true },
    { name: 'Huge', price: 1.01 },
  ])
  expect(db.get(sql`SELECT "priceCents" FROM "ModifierOption" WHERE "name" = 'Large'`)).toEqual({
    priceCents: 250,
  })

  // Fields left out fall back to their defaults instead of keeping what was saved: the selection
  // type was "single" and is now "multiple".
  const again = await request('modifiers:save-group', { groupId: saved.id, name: 'Size', options })
  expect(again).toMatchObject({ id: saved.id, selectionType: 'multiple', required: false, maxSelect: null })
  // Two saves of three options give six different ids, so none was reused.
  const ids = [...saved.options, ...again.options].map(option => option.id)
  expect(new Set(ids).size).toBe(6)
  await expect(request('modifiers:save-group', { groupId: 'none', name: 'Size' })).rejects.toMatchObject({
    code: 'AUTH_NOT_FOUND',
    message: 'The requested record was not found.',
  })
  expect(await request('modifiers:list-groups')).toEqual([again])
  const trace = { action: 'modifier-group.save', entity: 'ModifierGroup', value: '{"name":"Size"}' }
  expect(auditOf(db, saved.id)).toEqual([trace, trace])

  // Leaving out the options removes the earlier ones.
  const emptied = await request('modifiers:save-group', { groupId: saved.id, name: 'Size', sortOrder: 1 })
  expect(emptied.options).toEqual([])
  for (const name of ['milk', 'Ice']) await request('modifiers:save-group', { name, sortOrder: 1 })
  await request('modifiers:save-group', { name: 'Sugar', isActive: false })
  const names = (await request('modifiers:list-groups')).map(group => group.name)
  // Sugar leads with the default position 0, though inactive. The others share 1 and go by name
  // regardless of case.
  expect(names).toEqual(['Sugar', 'Ice', 'milk', 'Size'])
})

test('a product offers its active groups in its own order', async () => {
  const { db, request } = await openTestShop()
  const productId = await createProduct({ request })
  const sugar = await request('modifiers:save-group', { name: 'Sugar', options: [{ name: 'None' }] })
  const size = await request('modifiers:save-group', {
    name: 'Size',
    options: [{ name: 'Large', isActive: false }],
  })
  const link = (...groupIds: string[]) => request('modifiers:set-product-groups', { productId, groupIds })
  const offered = () => request('modifiers:get-product-modifiers', { productId })
  const place = (group: typeof size, sortOrder: number) => ({
    productId,
    groupId: group.id,
    sortOrder,
    group,
  })

  // The second mention of size is dropped, which leaves places 0 and 1.
  expect(await link(size.id, sugar.id, size.id)).toEqual({ ok: true })
  expect(await offered()).toEqual([place(size, 0), place(sugar, 1)])

  // The refused call changes nothing: both links are still there below, and the audit log has no
  // entry for it.
  await expect(link(sugar.id, 'none')).rejects.toMatchObject({ code: 'VALIDATION_FAILED' })
  const hidden = await request('modifiers:save-group', { groupId: size.id, name: 'Size', isActive: false })
  expect(await offered()).toEqual([place(sugar, 1)])
  // Size returns at place 0 without being linked again, because switching it off only hid it.
  const shown = await request('modifiers:save-group', {
    ...hidden,
    nameAr: undefined,
    groupId: size.id,
    isActive: true,
  })
  expect(await offered()).toEqual([place(shown, 0), place(sugar, 1)])

  await link()
  expect(await offered()).toEqual([])
  expect(auditOf(db, productId)).toEqual([
    {
      action: 'product-modifiers.set',
      entity: 'Product',
      value: JSON.stringify({ groupIds: [size.id, sugar.id] }),
    },
    { action: 'product-modifiers.set', entity: 'Product', value: '{"groupIds":[]}' },
  ])
})

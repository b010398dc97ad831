/*
 * Drives the areas and tables of the restaurant through the channels that the handlers register,
 * each test in a kitchen of its own. Saved rows are compared with what the lists give back, so a
 * save and a list must answer in the same shape. Orders matter only to the occupied flag, and
 * permissions only to the last test.
 */
import { expect, test } from 'vitest'
import { PASSWORD } from '#main/testing/test-staff.ts'
import { openTestKitchen } from './test-kitchen.ts'

test('areas and tables are listed in their order, and a save replaces every field', async () => {
  const { request, audit } = await openTestKitchen()
  const roof = await request('tables:save-area', { name: 'Roof', nameAr: 'السطح' })
  const hall = await request('tables:save-area', { name: 'Hall' })
  // Hall was saved second and still comes first, so it isn't the order of saving that counts when
  // no sort order is given.
  expect(await request('tables:list-areas')).toEqual([hall, roof])
  const movedHall = await request('tables:save-area', { areaId: hall.id, name: 'Hall', sortOrder: 1 })
  expect(await request('tables:list-areas')).toEqual([roof, movedHall])

  // By its code BAR would lead the list; its sort order of 1 puts it behind T1 and T2, which have
  // none.
  const bar = await request('tables:save-table', { code: 'BAR', sortOrder: 1 })
  const second = await request('tables:save-table', { code: 'T2' })
  const first = await request('tables:save-table', {
    code: ' T1 ',
    areaId: roof.id,
    name: 'Corner',
    seats: 4,
  })
  expect(first).toMatchObject({ code: 'T1', areaName: 'Roof', name: 'Corner', seats: 4, isActive: true })
  expect(await request('tables:list')).toEqual([first, second, bar])
  // A save is no patch: the area and the seats left out here become null, and so does a name of
  // blanks.
  expect(
    await request('tables:save-table', { tableId: first.id, code: 'T1', name: ' ', isActive: false }),
  ).toEqual({
    ...first,
    areaId: null,
    areaName: null,
    name: null,
    seats: null,
    isActive: false,
  })
  // The audit record names the row but not each changed field: the Arabic name of Roof isn't in
  // it.
  expect([audit().at(0), audit().at(-1)]).toEqual([
    ['restaurant-area.save', 'RestaurantArea', roof.id, { name: 'Roof' }],
    ['restaurant-table.save', 'RestaurantTable', first.id, { code: 'T1' }],
  ])
})

test('a code in use, and an area or a table that is missing, are refused', async () => {
  const { request } = await openTestKitchen()
  const tables = [
    await request('tables:save-table', { code: 'T1' }),
    await request('tables:save-table', { code: 'T2' }),
  ]
  // Blanks are trimmed before codes are compared, and renaming T2 to T1 is refused just as a new
  // T1 is.
  for (const [channel, payload, message] of [
    ['tables:save-table', { code: ' T1 ' }, 'That table code is already in use.'],
    ['tables:save-table', { tableId: tables[1]?.id, code: 'T1' }, 'That table code is already in use.'],
    ['tables:save-table', { code: 'T3', areaId: 'x' }, 'The selected area was not found.'],
    ['tables:save-table', { code: 'T3', tableId: 'x' }, 'The requested record was not found.'],
    ['tables:save-area', { name: 'Hall', areaId: 'x' }, 'The requested record was not found.'],
  ] as const)
    await expect(request(channel, payload)).rejects.toThrow(message)
  // A refused save must leave nothing behind, neither a T3 nor a half-changed T2.
  expect([await request('tables:list'), await request('tables:list-areas')]).toEqual([tables, []])
})

test('a table is occupied until none of its orders is open', async () => {
  const { request, order, move } = await openTestKitchen()
  const { id: tableId } = await request('tables:save-table', { code: 'T1' })
  await request('tables:save-table', { code: 'T2' })
  const occupied = async () => (await request('tables:list')).map(table => table.occupied)
  // Both orders stand at T1, so cancelling one must not free the table while the other is still
  // ready.
  const [ready, pending] = [await order('ready', { tableId }), await order('pending', { tableId })]
  await move(pending, 'cancelled')
  expect(await occupied()).toEqual([true, false])
  await move(ready, 'completed')
  expect(await occupied()).toEqual([false, false])
})

// Saving a table takes both permissions, so a role with either one must be refused.
test.each(['sales.manage', 'sales.read'])('with "%s" alone, no table is written', async permission => {
  const { request, signIn } = await openTestKitchen()
  await signIn('owner')
  const role = await request('roles:create', { key: 'host', name: 'Host', description: 'Seats the guests' })
  await request('roles:permissions:update', { roleId: role.id, permissionKeys: ['auth.login', permission] })
  await request('users:create', {
    username: 'host',
    displayName: 'Host',
    password: PASSWORD,
    roleIds: [role.id],
  })
  await signIn('host')
  await expect(request('tables:save-table', { code: 'T1' })).rejects.toMatchObject({ code: 'AUTH_FORBIDDEN' })
  // With "sales.manage" alone the host couldn't read the list, so the owner checks that nothing
  // was written.
  await signIn('owner')
  expect(await request('tables:list')).toEqual([])
})

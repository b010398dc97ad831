/*
 * Tests roles through the requests of a test shop. The first test takes a custom role from
 * creation through assignment and disabling to reactivation, while a second browser shows what its
 * user may do. The second test damages the stored permissions and roles, seeds again and compares.
 * Within each test the steps build on the ones before, so their order matters.
 */
import { eq, sql } from 'drizzle-orm'
import { expect, test } from 'vitest'
import { PERMISSION_KEYS } from '#contract/permissions.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { SYSTEM_ROLE_DEFINITIONS } from './permission-catalog.ts'
import { rolePermissions, roles } from './tables.ts'

test('what a role grants counts from the next request on', async () => {
  const shop = await openTestShop({ staff: { owner: 'administrator', sara: 'cashier' } })
  await shop.signIn('owner')
  // Sara gets a browser of her own, so the owner stays signed in on `shop`.
  const sara = shop.openBrowser()
  const { id: userId } = await sara.signIn('sara')
  const forbidden = { message: 'You do not have permission to perform this action.' }
  await expect(sara.request('permissions:list')).rejects.toMatchObject(forbidden)

  const buyer = { key: 'buyer', name: 'Buyer', description: 'Buys' }
  const { id: roleId } = await shop.request('roles:create', buyer)
  await shop.request('roles:permissions:update', {
    roleId,
    permissionKeys: ['sales.read', 'permissions.read'],
  })
  const cashier = (await shop.request('roles:list')).find(role => role.key === 'cashier')
  await shop.request('roles:assign', { userId, roleIds: [roleId, cashier?.id] })
  // Sara hasn't signed in again: the session that was refused above now passes.
  expect(await sara.request('permissions:list')).toHaveLength(PERMISSION_KEYS.length)
  // The buyer role also grants `sales.read`, yet only `permissions.read` is added to the cashier's
  // keys here. A key granted by two roles must therefore appear once.
  expect(await sara.request('auth:me')).toMatchObject({
    roles: [{ key: 'buyer' }, { key: 'cashier' }],
    permissions: [...(cashier?.permissionKeys ?? []), 'permissions.read'].sort(),
  })

  await shop.request('roles:disable', roleId)
  // The role is still assigned to sara, but grants nothing while it is inactive.
  await expect(sara.request('permissions:list')).rejects.toMatchObject(forbidden)
  const unavailable = { message: 'One or more selected roles are unavailable.' }
  // In turn: a disabled role, the same role twice, and an id that doesn't exist. All three get the
  // same message.
  for (const roleIds of [[roleId], [cashier?.id, cashier?.id], ['none']])
    await expect(shop.request('roles:assign', { userId, roleIds })).rejects.toMatchObject(unavailable)
  await expect(shop.request('roles:create', buyer)).rejects.toMatchObject({ code: 'VALIDATION_FAILED' })
  await expect(shop.request('roles:disable', cashier?.id)).rejects.toMatchObject({
    code: 'AUTH_ROLE_PROTECTED',
  })

  const changed = { name: 'Purchaser', description: 'Buys more', isActive: true }
  expect(await shop.request('roles:update', { roleId, ...changed })).toMatchObject(changed)
  // Reactivation is enough: the assignment and the permissions outlasted the disabling.
  expect(await sara.request('permissions:list')).toHaveLength(PERMISSION_KEYS.length)
})

test('every start restores the built-in roles and leaves the shop’s own alone', async () => {
  const { access, db, request } = await openTestShop()
  const own = await request('roles:create', { key: 'own', name: 'Own', description: 'Our own' })
  await request('roles:permissions:update', { roleId: own.id, permissionKeys: ['sales.read'] })
  const before = await request('roles:list')
  type Role = { readonly key: string; readonly permissionKeys: readonly string[] }
  // Reduces roles to their sorted keys without duplicates, so that neither order nor repetition
  // affects the comparison.
  const grants = (list: readonly Role[]) =>
    Object.fromEntries(list.map(({ key, permissionKeys }) => [key, [...new Set(permissionKeys)].sort()]))
  expect(grants(before)).toEqual({ ...grants(SYSTEM_ROLE_DEFINITIONS), own: ['sales.read'] })

  db.transaction(tx => {
    // a key that an earlier build knew
    tx.run(
      sql`INSERT INTO "Permission" ("id", "key", "description", "group") VALUES ('old', 'Old.Key', '', '')`,
    )
    tx.insert(rolePermissions).values({ roleId: own.id, permissionId: 'old' }).run()
    tx.update(roles).set({ name: 'Chief', isActive: false }).where(eq(roles.key, 'manager')).run()
    // `seq % 2` is 1, and so true, for odd numbers: every link with an odd `seq` goes, whichever
    // role it belongs to.
    tx.run(sql`DELETE FROM "RolePermission" WHERE "seq" % 2`)
    tx.run(sql`UPDATE "Permission" SET "description" = 'Mine'`)
  })
  access.bootstrap.seedSystemAccess()

  // System roles sort first, so the slice leaves out `own`, whose links may be among the deleted
  // ones and aren't restored by seeding.
  expect((await request('roles:list')).slice(0, 3)).toEqual(before.slice(0, 3))
  // `Old.Key` was set to 'Mine' too, and seeding doesn't reset it, so an empty result also shows
  // that unknown keys aren't listed.
  expect((await request('permissions:list')).filter(permission => permission.description === 'Mine')).toEqual(
    [],
  )
})

/*
 * Plays through the rules for administrator accounts with three users: two administrators and a
 * deputy who manages staff without being one. The steps build on each other: the deputy's attempts
 * come while both administrators are active, then the partner is disabled, which leaves the owner
 * as the last.
 */
import { expect, test } from 'vitest'
import { openTestShop } from '#main/testing/test-shop.ts'

test('only administrators change administrators, and the last active one cannot be removed', async () => {
  const shop = await openTestShop({
    staff: { owner: 'administrator', partner: 'administrator', deputy: 'cashier' },
  })
  const owner = await shop.signIn('owner')
  const deputy = shop.openBrowser()
  const { items } = await shop.request('users:list', {})
  const idOf = (username: string) => items.find(user => user.username === username)?.id
  const roles = await shop.request('roles:list')
  // Relies on the order of the list: the administrator role comes first, the cashier role second.
  const [administrator, cashier] = roles.map(role => role.id)
  const staffing = await shop.request('roles:create', {
    key: 'staffing',
    name: 'Staff',
    description: 'Staff',
  })
  const roleId = staffing.id
  // The deputy gets the permissions to change, disable and assign, so that the refusals below come
  // from the rule about administrators and not from a missing permission.
  const permissionKeys = ['auth.login', 'users.update', 'users.disable', 'roles.assign']
  await shop.request('roles:permissions:update', { roleId, permissionKeys })
  await shop.request('roles:assign', { userId: idOf('deputy'), roleIds: [roleId] })
  await deputy.signIn('deputy')

  const [partner, self] = [idOf('partner'), idOf('deputy')]
  // Compared by message, which tells this refusal from the one for granting the administrator
  // role.
  const foreign = { message: 'Only an administrator can modify administrator accounts.' }
  const rename = { userId: partner, username: 'mine', displayName: 'Mine', password: 'my password' }
  await expect(deputy.request('users:update', rename)).rejects.toMatchObject(foreign)
  await expect(deputy.request('users:disable', partner)).rejects.toMatchObject(foreign)
  const demotion = { userId: partner, roleIds: [cashier] }
  await expect(deputy.request('roles:assign', demotion)).rejects.toMatchObject(foreign)
  await expect(
    deputy.request('roles:assign', { userId: self, roleIds: [administrator] }),
  ).rejects.toMatchObject({ message: 'Only an administrator can assign the administrator role.' })

  await shop.request('users:disable', partner)
  // Nobody else is left to administer, but disabling one's own account is refused with a code of
  // its own. The deputy therefore tries it next, to reach the rule about the last administrator.
  await expect(shop.request('users:disable', owner.id)).rejects.toMatchObject({ code: 'AUTH_FORBIDDEN' })
  const last = { code: 'AUTH_LAST_ADMIN' }
  await expect(deputy.request('users:disable', owner.id)).rejects.toMatchObject(last)
  await expect(shop.request('roles:assign', { userId: owner.id, roleIds: [cashier] })).rejects.toMatchObject(
    last,
  )
  // a disabled administrator doesn't count as the last one, so the role may be removed
  expect(await shop.request('roles:assign', demotion)).toMatchObject({ roles: [{ key: 'cashier' }] })
})

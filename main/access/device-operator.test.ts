/*
 * Checks who acts on the desktop when nobody has signed in, through requests to a test shop with a
 * real set of services. The cases follow the kept session of the only user: how it begins, what it
 * survives and what ends it. Browsers and restarts serve as contrast, since neither shares that
 * memory.
 */
import { expect, test } from 'vitest'
import { openTestShop } from '#main/testing/test-shop.ts'
import { employ, PASSWORD } from '#main/testing/test-staff.ts'
import { createAccessServices } from './services.ts'

type Shop = Awaited<ReturnType<typeof openTestShop>>

const actor = async (shop: Shop) => (await shop.request('auth:me'))?.username
/**
 * New services on the same database stand for a restart: stored rows remain, while what the device
 * operator kept in memory is gone.
 */
const actorAfterRestart = (shop: Shop) =>
  createAccessServices(shop.db).authorization.getAuthenticatedUser()?.username
const idOf = async (shop: Shop, search: string) => (await shop.request('users:list', { search })).items[0]?.id
const cashierRole = async (shop: Shop) =>
  (await shop.request('roles:list')).filter(role => role.key === 'cashier').map(role => role.id)

async function hireSara(shop: Shop) {
  const sara = { username: 'sara', displayName: 'Sara', password: PASSWORD }
  return shop.request('users:create', { ...sara, roleIds: await cashierRole(shop) })
}

test('a single user needs no sign-in on the desktop; two have to sign in', async () => {
  // The account given null has no role and doesn't count as a second user, so Sara is still alone.
  const shop = await openTestShop({ staff: { sara: 'cashier', 'online-platform': null } })
  expect(await shop.request('auth:me')).toMatchObject({ username: 'sara' })

  // Both exist before the first request, so there was no moment at which a single user could have
  // been kept.
  const pair = await openTestShop({ staff: { owner: 'administrator', sara: 'cashier' } })
  expect(await pair.request('auth:me')).toBeNull()
  const refusal = { code: 'AUTH_SESSION_EXPIRED', message: 'Sign in to continue.' }
  await expect(pair.request('users:list', {})).rejects.toMatchObject(refusal)
  await pair.signIn('owner')
  expect(await pair.request('users:list', {})).toMatchObject({ total: 2 })
})

test('a sign-out of the only user is remembered until the next sign-in or start', async () => {
  const shop = await openTestShop()
  const browser = shop.openBrowser()
  // A browser's sign-out doesn't touch the desktop.
  await browser.request('auth:logout')
  expect(await actor(shop)).toBe('owner')

  await shop.request('auth:logout')
  // Neither a browser's sign-in nor a failed one on the desktop lifts the sign-out.
  await browser.signIn('owner')
  await expect(shop.signIn('owner', 'a wrong guess')).rejects.toThrow()
  expect(await shop.request('auth:restore')).toBeNull()
  await expect(shop.request('users:list', {})).rejects.toMatchObject({ code: 'AUTH_SESSION_EXPIRED' })
  expect(actorAfterRestart(shop)).toBe('owner')

  const owner = await shop.signIn('owner')
  // With the stored session revoked, the owner is found again as the only user, because the
  // sign-in has cleared the remembered sign-out.
  shop.db.transaction(tx => shop.access.sessionService.revokeForUser(tx, owner.id))
  expect(await actor(shop)).toBe('owner')
})

test.each<[string, (shop: Shop) => Promise<unknown>]>([
  ['is created', hireSara],
  [
    'is enabled again',
    async shop => {
      const { id } = await hireSara(shop)
      await shop.request('users:disable', id)
      await shop.request('users:enable', id)
    },
  ],
  [
    'gets a first role',
    async shop =>
      shop.request('roles:assign', { userId: await idOf(shop, 'online'), roleIds: await cashierRole(shop) }),
  ],
  ['is written without a request', shop => employ(shop.db, { sara: 'cashier' })],
])('the only user stays signed in when a second one %s', async (_, addSecondUser) => {
  const shop = await openTestShop({ staff: { owner: 'administrator', 'online-platform': null } })
  // Needed for more than the check: this request makes the operator keep the owner while there is
  // still one user.
  expect(await actor(shop)).toBe('owner')
  await addSecondUser(shop)
  expect(await actor(shop)).toBe('owner')
  expect(await shop.openBrowser().request('auth:me')).toBeNull()
  // After a restart nothing is kept, and with two users nobody is chosen.
  expect(actorAfterRestart(shop)).toBeUndefined()
})

test.each<[string, (shop: Shop) => Promise<unknown>]>([
  ['a sign-out', shop => shop.request('auth:logout')],
  [
    'a new password',
    async shop => {
      const owner = { userId: await idOf(shop, 'owner'), username: 'owner', displayName: 'Owner' }
      // The kept session holds the old password hash, which no longer equals the stored one.
      await shop.request('users:update', { ...owner, password: 'a new password' })
    },
  ],
  [
    'a sign-in of somebody else, even when that session is over',
    async shop => {
      const sara = await shop.signIn('sara')
      // Sara's sign-in has already dropped the owner's kept session, so the end of hers doesn't
      // bring it back.
      shop.db.transaction(tx => shop.access.sessionService.revokeForUser(tx, sara.id))
    },
  ],
])('the session that the former only user kept ends with %s', async (_, end) => {
  const shop = await openTestShop()
  // Hiring Sara takes requests made as the owner, and the first of them opens the kept session.
  await hireSara(shop)
  await end(shop)
  expect(await actor(shop)).toBeUndefined()
})

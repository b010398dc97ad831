/*
 * Tests how sessions begin, continue and end, for browsers with cookies and for the desktop with
 * its token file. A restart is played by creating new access services over the same database and
 * folder. Several tests put an older token back, to show that the database refuses it even where
 * the client still has it.
 */
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import type { SecureStorage } from '#host/desktop-host.ts'
import { expectPrivate } from '#main/testing/expect-private.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { noStorage } from '#main/testing/test-keyring.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { createAccessServices } from './services.ts'

const expired = { code: 'AUTH_SESSION_EXPIRED' }

test('each browser has its own session, and a new password ends them all', async () => {
  using clock = testClock()
  const shop = await openTestShop({
    staff: { owner: 'administrator', sara: 'cashier' },
  })
  const [till, office, phone] = [shop.openBrowser(), shop.openBrowser(), shop.openBrowser()]
  await expect(till.request('roles:list')).rejects.toMatchObject(expired)

  const sara = await till.signIn('sara')
  await office.signIn('owner')
  await phone.signIn('sara')
  // Both requests run at once, so a client context shared between them would mix up the two users.
  const [atTill, atOffice] = await Promise.all([till.request('auth:me'), office.request('auth:me')])
  expect([atTill?.username, atOffice?.username]).toEqual(['sara', 'owner'])
  // The shop's own client is separate from the three browsers and hasn't signed in.
  expect(await shop.request('auth:me')).toBeNull()

  // Signing in again revokes the browser's previous session. A copy of the old token then finds no
  // user, and the answer clears the cookie that held it.
  const earlier = till.cookie.token
  await till.signIn('sara')
  const thief = shop.openBrowser()
  thief.cookie.token = earlier
  expect(await thief.request('auth:me')).toBeNull()
  expect(thief.cookie.token).toBeUndefined()

  await till.request('auth:logout')
  expect(await till.request('auth:me')).toBeNull()
  // Signing out ended the till's session only; the same user stays signed in on the phone.
  expect(await phone.request('auth:restore')).toMatchObject({ username: 'sara' })

  const { id: userId, username, displayName } = sara
  await office.request('users:update', { userId, username, displayName, password: 'a new password' })
  await expect(phone.request('roles:list')).rejects.toMatchObject(expired)
  expect(await phone.signIn('sara', 'a new password')).toEqual(sara)

  // 14 hours is the full lifetime of a browser session, and at its exact end the session is
  // already invalid.
  await clock.advance(14 * 60 * 60_000)
  await expect(office.request('roles:list')).rejects.toMatchObject(expired)
})

test('the desktop restores its saved session after a restart, until the session ends', async () => {
  const userDataFolder = temporaryFolder()
  const file = join(userDataFolder, 'auth-session.bin')
  const options = { secureStorage: keyring, userDataFolder }
  const shop = await openTestShop({ staff: { owner: 'administrator', sara: 'cashier' }, ...options })
  // The new services share the database and the file, but not the token hash that the old ones
  // hold in memory.
  const restart = () => createAccessServices(shop.db, options)

  const owner = await shop.signIn('owner')
  expectPrivate(file)
  const { auth, authorization, sessionService } = restart()
  // Nothing is restored yet, so there is no user. The question must not clear the saved token
  // either, or `restore` below would fail.
  expect(authorization.getAuthenticatedUser()).toBeNull()
  expect(auth.restore()).toEqual(owner)
  expect(authorization.getAuthenticatedUser()).toEqual(owner)

  // Revoking leaves the file alone. The next lookup finds the session invalid and clears it.
  shop.db.transaction(tx => sessionService.revokeForUser(tx, owner.id))
  expect(authorization.getAuthenticatedUser()).toBeNull()
  expect(existsSync(file)).toBe(false)

  await shop.signIn('owner')
  // Without the `locked:` prefix, `decrypt` throws, and `load` then removes the file.
  writeFileSync(file, 'of another machine')
  expect(restart().auth.restore()).toBeNull()
  expect(existsSync(file)).toBe(false)
})

type Shop = Awaited<ReturnType<typeof openTestShop>>
test.each([
  ['signs out', (shop: Shop) => shop.request('auth:logout')],
  ['is followed by a cashier', (shop: Shop) => shop.signIn('sara')],
])('an owner who %s while the keyring is out of reach does not come back later', async (_case, end) => {
  const userDataFolder = temporaryFolder()
  const file = join(userDataFolder, 'auth-session.bin')
  const options = { secureStorage: keyring, userDataFolder }
  const { db, signIn } = await openTestShop({
    staff: { owner: 'administrator', sara: 'cashier' },
    ...options,
  })
  const restored = () => createAccessServices(db, options).auth.restore()
  const owner = await signIn('owner')
  const saved = readFileSync(file)

  // This second shop has no keyring and so uses the memory store. It can't read the token, but it
  // knows the path and removes the file.
  await end(await openTestShop({ db, userDataFolder, secureStorage: noStorage }))
  expect(existsSync(file)).toBe(false)
  writeFileSync(file, saved) // as if it couldn't be removed
  // The file is readable again, so only the database can refuse it: the session was revoked by its
  // device label, which needs no token.
  expect(restored()).toBeNull()

  // and each sign-in ends the one before, also in the database
  await signIn('owner')
  expect(restored()).toEqual(owner)
  // This is the owner's token. Sara's sign-in overwrites the file and revokes the owner's session,
  // so putting the token back restores nobody.
  const earlier = readFileSync(file)
  await signIn('sara')
  writeFileSync(file, earlier)
  expect(restored()).toBeNull()
})

/**
 * A reversible keyring: 'abc' is stored as 'locked:abc'. Tokens are base64url and contain no
 * colon, so splitting gives exactly two parts.
 */
const keyring: SecureStorage = {
  isAvailable: () => true,
  encrypt: text => Buffer.from(`locked:${text}`),
  decrypt(bytes) {
    const [lock, text] = Buffer.from(bytes).toString().split(':')
    if (lock !== 'locked' || !text) throw new Error('Not encrypted here')
    return text
  },
  keyTrouble: () => undefined,
}

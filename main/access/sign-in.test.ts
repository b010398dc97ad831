/*
 * Tests refused sign-ins: the lock after repeated wrong passwords, the reason and audit record of
 * each refusal, and the time that a refusal takes. The audit list comes newest first, so the
 * expected actions read backwards from the last attempt.
 */
import { expect, test } from 'vitest'
import { testClock } from '#main/testing/test-clock.ts'
import { openTestShop } from '#main/testing/test-shop.ts'

const actions = async (shop: Awaited<ReturnType<typeof openTestShop>>) =>
  shop.access.audit.list({ page: 1, pageSize: 100 }).items.map(item => item.action)

test('concurrent wrong passwords lock the account for 15 minutes', async () => {
  using clock = testClock()
  const shop = await openTestShop({ staff: { owner: 'administrator' } })

  // All eight start before any is awaited. Four are answered as wrong, the fifth already as
  // locked, and so are the remaining three. The answers are sorted because their order isn't
  // settled.
  const guesses = Array.from({ length: 8 }, (_, n) => shop.signIn('owner', `guess no. ${n}`))
  const refusals = (await Promise.allSettled(guesses)).map(guess => 'reason' in guess && guess.reason.code)
  expect(refusals.sort()).toEqual([
    ...Array(4).fill('AUTH_INVALID_CREDENTIALS'),
    ...Array(4).fill('AUTH_LOCKED'),
  ])

  // One millisecond before the end, even the right password is refused.
  await clock.advance(15 * 60_000 - 1)
  await expect(shop.signIn('owner')).rejects.toMatchObject({ code: 'AUTH_LOCKED' })
  await clock.advance(1)
  // A wrong guess after the lock has ended counts from the start again and doesn't lock at once.
  await expect(shop.signIn('owner', 'another guess')).rejects.toMatchObject({
    code: 'AUTH_INVALID_CREDENTIALS',
  })
  // Spaces around the user name and its case don't matter.
  expect(await shop.signIn(' OWNER ')).toMatchObject({ username: 'owner' })
  // The five locked records are four of the eight guesses and the attempt made just before the
  // lock ended.
  expect(await actions(shop)).toEqual([
    'auth.login.success',
    'auth.login.invalid',
    ...Array(5).fill('auth.login.locked'),
    ...Array(4).fill('auth.login.invalid'),
  ])
})

test('each refused sign-in has its own reason and writes an audit record', async () => {
  const shop = await openTestShop({ staff: { owner: 'administrator', sara: 'cashier', guest: null } })
  await shop.signIn('owner')
  const { items } = await shop.request('users:list', { search: 'SARA' })
  await shop.request('users:disable', items[0]?.id)

  await expect(shop.signIn('nobody')).rejects.toMatchObject({ code: 'AUTH_INVALID_CREDENTIALS' })
  await expect(shop.signIn('sara')).rejects.toMatchObject({ code: 'AUTH_DISABLED' })
  await expect(shop.signIn('guest')).rejects.toMatchObject({ code: 'AUTH_FORBIDDEN' })
  // Too short a password already fails validation and leaves no record: the newest one below is
  // the guest's.
  await expect(shop.signIn('owner', 'short')).rejects.toMatchObject({
    code: 'VALIDATION_FAILED',
    field: 'password',
  })
  const records = ['forbidden', 'disabled', 'invalid'].map(outcome => `auth.login.${outcome}`)
  expect((await actions(shop)).slice(0, 3)).toEqual(records)
})

test('an unknown user name takes as long to refuse as a wrong password', async () => {
  const shop = await openTestShop()
  // processor time, which a busy machine doesn't stretch
  const costOf = async (username: string) => {
    const before = process.cpuUsage()
    await expect(shop.signIn(username, 'a guess!')).rejects.toMatchObject({
      code: 'AUTH_INVALID_CREDENTIALS',
    })
    // Given the earlier reading, `cpuUsage` returns the difference, in microseconds.
    const { user, system } = process.cpuUsage(before)
    return user + system
  }
  // The least of three runs leaves out one-off costs, and three wrong guesses don't yet lock the
  // account. Half of it allows for variation: if a known name costs 80 ms, an unknown one must
  // cost more than 40.
  const known = Math.min(await costOf('owner'), await costOf('owner'), await costOf('owner'))
  expect(await costOf('nobody')).toBeGreaterThan(known / 2)
})

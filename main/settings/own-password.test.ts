/*
 * Checks the change of one's own password through requests, from several browsers of one shop. The
 * cases cover the sessions that end, the password that works afterwards, two changes at the same
 * time and an actor without a user record.
 */
import { expect, test } from 'vitest'
import { openTestShop } from '#main/testing/test-shop.ts'
import { PASSWORD } from '#main/testing/test-staff.ts'

const changeTo = (newPassword: string, currentPassword = PASSWORD) => ({
  currentPassword,
  newPassword,
  confirmPassword: newPassword,
})
const wrongPassword = {
  code: 'AUTH_INVALID_CREDENTIALS',
  message: 'Current password is incorrect.',
  field: 'password',
}

test('a new password of one’s own ends all of one’s sessions', async () => {
  const shop = await openTestShop({ staff: { owner: 'administrator', sara: 'cashier' } })
  const [till, phone, office] = [shop.openBrowser(), shop.openBrowser(), shop.openBrowser()]
  await till.signIn('sara')
  await phone.signIn('sara')
  await office.signIn('owner')

  // A wrong guess must not cost the user their session, so the next request still finds them
  // signed in.
  const guess = till.request('auth:change-password', changeTo('another one', 'a wrong guess'))
  await expect(guess).rejects.toMatchObject(wrongPassword)
  expect(await till.request('auth:me')).toMatchObject({ username: 'sara' })

  expect(await till.request('auth:change-password', changeTo('another one'))).toEqual({ ok: true })
  // The phone took no part in the change, yet its session has ended as well.
  expect([await till.request('auth:me'), await phone.request('auth:me')]).toEqual([null, null])
  await expect(till.signIn('sara')).rejects.toMatchObject({ code: 'AUTH_INVALID_CREDENTIALS' })
  expect(await till.signIn('sara', 'another one')).toMatchObject({ username: 'sara' })
  // The owner's session still works, as only the sessions of the user concerned end. The single
  // entry also shows that the wrong guess wasn't recorded as a change.
  const { items } = await office.request('audit:list', { category: 'user' })
  expect(items).toMatchObject([
    { action: 'user.password.change', actorDisplayName: 'sara', newValue: { selfService: true } },
  ])
})

test('of two concurrent password changes, the second is refused', async () => {
  const { request, signIn } = await openTestShop()
  // map starts both requests before either is awaited, so both can verify the old password.
  const changes = ['first choice', 'second choice'].map(async password => {
    await request('auth:change-password', changeTo(password))
    return password
  })
  const results = await Promise.allSettled(changes)
  // Either request may win, so the test takes the accepted password from the results and signs in
  // with that one.
  const [taken] = results.flatMap(result => (result.status === 'fulfilled' ? result.value : []))
  const [refused, ...more] = results.flatMap(result => (result.status === 'rejected' ? [result.reason] : []))
  expect([refused, more]).toMatchObject([wrongPassword, []])
  expect(await signIn('owner', taken)).toMatchObject({ username: 'owner' })
})

// With no staff there is no user record to take a password hash from, so the request ends in "not
// found", not in "wrong password".
test('the system has no password', async () => {
  const { request } = await openTestShop({ staff: {} })
  await expect(request('auth:change-password', changeTo('another one'))).rejects.toMatchObject({
    code: 'AUTH_NOT_FOUND',
    message: 'The current user could not be found.',
  })
})

/*
 * Sends two bootstrap requests at once to an empty shop and checks that exactly one administrator
 * comes out.
 */
import { expect, test } from 'vitest'
import { openTestShop } from '#main/testing/test-shop.ts'

test('a new shop takes one first administrator, even when two are sent together', async () => {
  const shop = await openTestShop({ staff: {} })
  const create = (username: string) =>
    shop.request('auth:bootstrap:create', {
      username,
      displayName: username,
      password: 'a password',
      confirmPassword: 'a password',
    })
  // With no user who could operate the shop, the desktop acts as the built-in system user.
  expect(await shop.request('auth:me')).toMatchObject({ id: 'system' })
  expect(await shop.request('auth:bootstrap:status')).toEqual({ required: true })

  // Both can pass the first check while the passwords are being hashed; the check inside the
  // transaction then stops the slower one.
  const outcomes = await Promise.allSettled([create('Sara'), create('Omar')])

  // Either request may win, so the outcomes are sorted by status and not by position.
  const created = outcomes.flatMap(outcome => (outcome.status === 'fulfilled' ? outcome.value : []))
  const refused = outcomes.flatMap(outcome => (outcome.status === 'rejected' ? outcome.reason : []))
  expect(created).toMatchObject([{ username: expect.stringMatching(/^(sara|omar)$/) }])
  expect(refused).toMatchObject([{ code: 'AUTH_BOOTSTRAP_CLOSED' }])
  expect(await shop.request('auth:bootstrap:status')).toEqual({ required: false })
  expect(await shop.request('auth:me')).toEqual(created[0])
  expect((await shop.request('users:list', {})).total).toBe(1)
  expect((await shop.request('audit:list', {})).items).toMatchObject([{ action: 'bootstrap.completed' }])
})

/*
 * Checks, for a shop that already has its administrator, which credentials would be good enough
 * for another one, and that the password is gone from the environment afterwards.
 */
import { expect, test } from 'vitest'
import { openTestShop } from '#main/testing/test-shop.ts'
import { createFirstCloudAdministrator } from './first-cloud-administrator.ts'

// 'too short' has 9 of the 12 characters needed. 'the owner' comes with a password of 17, so there
// it is the login schema that refuses.
test.each([
  [{ KOLVEN_ADMIN_USER: 'owner', KOLVEN_ADMIN_PASSWORD: 'twelve-chars-long' }, true],
  [{ KOLVEN_ADMIN_USER: 'owner', KOLVEN_ADMIN_PASSWORD: 'too short' }, false],
  [{ KOLVEN_ADMIN_USER: 'the owner', KOLVEN_ADMIN_PASSWORD: 'twelve-chars-long' }, false],
  [{}, false],
])(
  'a shop with its administrator still learns whether %j could make another',
  async (environment, usable) => {
    const { access } = await openTestShop()
    expect(await createFirstCloudAdministrator(access, environment)).toBe(usable)
    expect(environment).not.toHaveProperty('KOLVEN_ADMIN_PASSWORD')
  },
)

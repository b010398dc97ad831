import { expect, test } from 'vitest'
import { zatcaChannels } from '#contract/zatca.ts'
import { openTestShop } from '#main/testing/test-shop.ts'

const READS = ['alerts', 'invoices', 'monitor', 'monitor-detail', 'onboarding-log', 'queue', 'status']

test.each([
  [[], []],
  [['zatca.view'], READS],
])('a user with the permissions %o is refused all channels but %o', async (permissions, allowed) => {
  const shop = await openTestShop()
  await shop.signIn('owner')
  const { id: roleId } = await shop.request('roles:create', {
    key: 'viewer',
    name: 'Viewer',
    description: 'Only looks',
  })
  await shop.request('roles:permissions:update', { roleId, permissionKeys: ['auth.login', ...permissions] })
  const user = { username: 'huda', displayName: 'Huda', password: 'open sesame', roleIds: [roleId] }
  await shop.request('users:create', user)
  const browser = shop.openBrowser()
  await browser.signIn('huda')

  const answered: string[] = []
  // the payload fits the reads only: the others must be refused before theirs is looked at
  for (const { channel } of Object.values(zatcaChannels))
    await browser.request(channel, { id: 'none' }).then(
      () => answered.push(channel.replace('zatca:', '')),
      refusal => expect(refusal, channel).toMatchObject({ code: 'AUTH_FORBIDDEN' }),
    )
  expect(answered.sort()).toEqual(allowed)
  expect(await shop.request('zatca:onboarding-log')).toEqual([])
})

/*
 * Starts one shop three times on the same folder and database, with the Windows password reset
 * after the first start, and follows its secrets until the shop is linked anew. The order matters:
 * the second start still counts the trouble as passing and refuses to renew the key, and the third
 * finds it lasting and allows it.
 */
import { readdirSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { failureMessages } from '#contract/messages/failure-messages.ts'
import type { HostFolders } from '#host/desktop-host.ts'
import { keepMasterKeys } from '#host/master-keys.ts'
import { createSecureStorage } from '#host/secure-storage.ts'
import { TestWindows } from '#host/test-windows.ts'
import { registerHandlers } from '#main/runtime/index.ts'
import { startTestGateway } from '#main/testing/gateway/test-gateway.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { TEST_DEVICE_FORM } from '#main/testing/test-device-form.ts'
import { onboardDevice } from '#main/testing/test-onboarding.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { lostKeyHandlers } from './lost-key.ts'

test('after the password of the Windows user was reset, the shop is told why, and links itself anew', async () => {
  await using gateway = await startTestGateway()
  const windows = new TestWindows()
  const userDataFolder = temporaryFolder()
  // Each start builds new secure storage over the same Windows and folder, as a new process would.
  // The database is handed on, so the shop stays the same.
  const start = async (earlier: Parameters<typeof openTestShop>[0] = {}) => {
    const secureStorage = createSecureStorage(keepMasterKeys(windows, () => userDataFolder))
    const zatcaGateway = { baseUrl: gateway.baseUrl }
    const shop = await openTestShop({ ...earlier, zatcaGateway, secureStorage, userDataFolder })
    const folders = { userData: userDataFolder } as HostFolders
    registerHandlers(shop.router, lostKeyHandlers({ folders, secureStorage }, shop.db))
    return shop
  }
  const first = await start()
  await onboardDevice(first.einvoicing.manager, gateway)
  await first.request('online-orders:save-settings', { serverUrl: 'https://orders.example', token: 'secret' })
  expect(await first.request('secret-key:trouble')).toBeNull()

  windows.user = 'noura with a new password'
  const second = await start({ db: first.db })
  const { masterKeyUnreadable, masterKeyMayOpen } = failureMessages
  // New secrets are refused as well while the key doesn't open, not just the reading of old ones.
  await expect(second.request('zatca:create-device', TEST_DEVICE_FORM)).rejects.toThrow(
    masterKeyUnreadable.en,
  )
  await expect(second.request('online-orders:save-settings', { token: 'new' })).rejects.toThrow(
    masterKeyUnreadable.en,
  )
  // One connection comes from the state file of the device, the other from the ordering settings
  // that hold a token.
  expect(await second.request('secret-key:trouble')).toMatchObject({
    isLasting: false,
    connections: ['eInvoicing', 'ordering'],
  })
  await expect(second.request('secret-key:renew')).rejects.toThrow(masterKeyMayOpen.en)

  const third = await start({ db: first.db })
  const keyProblem = async () => (await third.request('zatca:status')).keyProblem
  expect(await third.request('secret-key:trouble')).toMatchObject({ isLasting: true })
  expect(await keyProblem()).toBe('locked')
  // The fault hits one attempt: the first renewal fails and takes its audit record back with the
  // transaction, the second goes through.
  windows.faults.push(new Error('The domain controller cannot be reached.'))
  await expect(third.request('secret-key:renew')).rejects.toThrow(failureMessages.masterKeyNotKept.en)
  await third.request('secret-key:renew')
  expect(await third.request('secret-key:trouble')).toBeNull()
  // Copies are made before the key is renewed, so the failed attempt left a folder too. This takes
  // the first one found.
  const [copies = ''] = readdirSync(userDataFolder).filter(name => name.startsWith('old-secrets-'))
  // The copies lie side by side in one folder: the path inside the data folder becomes the name,
  // with each separator turned into a hyphen.
  expect(readdirSync(join(userDataFolder, copies))).toEqual([
    'online-orders.json',
    expect.stringMatching(/^zatca-.*\.enc$/),
  ])
  // The state was locked while the old key might still have opened. After the renewal it counts as
  // lost, until the device is linked again.
  expect(await keyProblem()).toBe('lost')
  expect(await third.request('zatca:alerts')).toMatchObject({ keyProblem: 'lost' })
  await onboardDevice(third.einvoicing.manager, gateway)
  expect(await keyProblem()).toBeNull()
})

/*
 * Tells apart three reasons why a shop can't use its keys: the state file is not on this computer,
 * the database has no row for the device, or the keyring is locked. The same database with an
 * empty user data folder plays the new computer, and the same folder with another database plays
 * the old backup. The outcome is read mainly from the requests for status, alerts and pending
 * invoices.
 */
import { expect, test } from 'vitest'
import { startTestGateway } from '#main/testing/gateway/test-gateway.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { keyring, lockedKeyring } from '#main/testing/test-keyring.ts'
import { onboardDevice } from '#main/testing/test-onboarding.ts'
import { sell } from '#main/testing/test-sale.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { allRecords, NO_HAND_OFF, openTill } from '../issuance/test-till.ts'
import { loadDevice } from './device-records.ts'

test('a shop that was restored on a new computer is told that its keys are gone, and is onboarded anew', async () => {
  await using gateway = await startTestGateway()
  const till = await openTill(gateway, NO_HAND_OFF)
  // The connection drops, so the tea's invoice is signed but not delivered, and is still waiting
  // when the shop moves.
  gateway.misbehave({ kind: 'hang-up' })
  await till.process(await till.sellTea())
  // The second shop opens the same database, so the first one's jobs must not go on working in it.
  await till.jobs.stop()

  const options = { ...NO_HAND_OFF, zatcaGateway: { baseUrl: gateway.baseUrl }, db: till.db }
  const shop = await openTestShop({ ...options, userDataFolder: temporaryFolder() })
  const { request, einvoicing } = shop
  const keyProblem = async () => (await request('zatca:status')).keyProblem
  const waiting = async () => (await request('zatca:monitor', { filter: 'pending' })).rows
  expect(await keyProblem()).toBe('lost')
  // The waiting invoice is not counted as pending here, though the monitor lists it, marked as
  // undeliverable.
  expect(await request('zatca:alerts')).toMatchObject({ keyProblem: 'lost', pending: 0 })
  expect(await waiting()).toMatchObject([{ undeliverable: true }])
  const sale = await sell(shop, [{ productId: till.tea }])
  // Not issued, but not forgotten either: the sale stays due and is caught up below.
  expect(await einvoicing.issuance.processSaleForZatca(sale.id)).toMatchObject({ reason: 'not_onboarded' })

  const deviceId = await onboardDevice(einvoicing.manager, gateway)
  expect(await keyProblem()).toBeNull()
  expect(await request('zatca:alerts')).toMatchObject({ keyProblem: null, pending: 0 })
  // Obtaining the production certificate set the old device aside, since its keys are lost.
  expect(loadDevice(shop.db, till.deviceId)?.isActive).toBe(false)
  {
    using _later = testClock(new Date(Date.now() + 120_000).toISOString())
    // Only the sale made without keys is issued; the old device's invoice is not sent again.
    expect(await request('zatca:retry-now')).toMatchObject({ resent: 0, issued: 1 })
  }
  // The new device has a chain of its own, so its first invoice gets counter 1 whatever the old
  // device had reached.
  expect(allRecords(shop.db).at(-1)).toMatchObject({ saleId: sale.id, deviceId, icv: 1, status: 'accepted' })
})

test('a shop whose backup knows nothing of its device is told to link it again', async () => {
  await using gateway = await startTestGateway()
  const userDataFolder = temporaryFolder()
  await openTill(gateway, { ...NO_HAND_OFF, userDataFolder })
  const { request } = await openTestShop({ userDataFolder })
  // The state file in the folder gives the device away. No key problem is reported with it.
  expect(await request('zatca:alerts')).toMatchObject({ deviceForgotten: true, keyProblem: null })
})

test('a locked keyring is no lost key', async () => {
  await using gateway = await startTestGateway()
  const till = await openTill(gateway, { ...NO_HAND_OFF, secureStorage: keyring })
  gateway.misbehave({ kind: 'hang-up' })
  await till.process(await till.sellTea())
  // File and row are both in place, and only decrypting fails. This must not read as `lost`,
  // because devices with lost keys are retired at the next onboarding.
  const { request } = await till.restart({ secureStorage: lockedKeyring })
  expect((await request('zatca:status')).keyProblem).toBe('locked')
  expect(await request('zatca:alerts')).toMatchObject({ keyProblem: 'locked', pending: 0 })
})

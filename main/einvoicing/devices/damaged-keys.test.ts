/*
 * Checks that a shop whose stored device keys are damaged or unreadable can go on issuing
 * e-invoices. Each test opens a till against a local test gateway, sells, and then spoils files on
 * disk. Keys that are lost for good lead to a new device with a chain of its own, while keys that
 * are only out of reach become usable again once the file is back. Restarts matter here: a running
 * till works from the client in memory, so damage to the files shows only after `restart`.
 */
import { mkdirSync, readdirSync, readFileSync, renameSync, rmdirSync, rmSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { expect, test } from 'vitest'
import { startTestGateway, type TestGateway } from '#main/testing/gateway/test-gateway.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { TEST_DEVICE_FORM } from '#main/testing/test-device-form.ts'
import { keyring } from '#main/testing/test-keyring.ts'
import { sell } from '#main/testing/test-sale.ts'
import { allRecords, NO_HAND_OFF, openTill } from '../issuance/test-till.ts'
import { loadDevice } from './device-records.ts'
import { stateFileOf } from './test-devices.ts'

/** A till that has sent one e-invoice, and whose second one waits. */
async function tillWithWaiting(gateway: TestGateway, options: Parameters<typeof openTill>[1] = {}) {
  const till = await openTill(gateway, { ...NO_HAND_OFF, ...options })
  await till.process(await till.sellTea())
  // The hang-up comes after the first e-invoice was accepted, so the second takes counter 2 in the
  // chain but gets no answer.
  gateway.misbehave({ kind: 'hang-up' })
  await till.process(await till.sellTea())
  return till
}

/** Takes the same steps as the portal. */
async function linkAnew({ request }: Awaited<ReturnType<typeof openTill>>, gateway: TestGateway) {
  // The new device becomes the issuing one without the old one being unlinked first, because the
  // newest active device is chosen.
  const { deviceId } = await request('zatca:create-device', TEST_DEVICE_FORM)
  const otp = gateway.newOtp('production')
  expect(await request('zatca:start-onboarding', { deviceId, otp })).toMatchObject({ success: true })
  expect((await request('zatca:alerts')).keyProblem).not.toBeNull() // until the new device can sign
  expect(await request('zatca:finish-onboarding', { deviceId })).toMatchObject({ success: true })
  expect(await request('zatca:alerts')).toMatchObject({ keyProblem: null, pending: 0 })
}

// The first two cases spoil the state file itself, the second with a keyring as secure storage.
// The third leaves it intact but removes the key beside it, without which its content can't be
// decrypted.
test.each([
  ['the state file is emptied', undefined, (file: string) => writeFileSync(file, '')],
  ['the state file is overwritten', keyring, (file: string) => writeFileSync(file, Buffer.alloc(99, 0xfe))],
  ['the key file is gone', undefined, (file: string) => rmSync(join(dirname(file), '.fallback-key'))],
])(
  'when %s, the shop links itself anew without unlinking, and issues what it has sold since',
  async (_damage, secureStorage, damage) => {
    await using gateway = await startTestGateway()
    const till = await tillWithWaiting(gateway, { secureStorage })
    damage(stateFileOf(till))
    // Read after the damage, because these exact bytes must still be on disk at the end. Where
    // only the key file is gone, they are the intact encrypted state.
    const damaged = readFileSync(stateFileOf(till))

    // The restart drops the cached client, which would still hold the keys. The spread replaces
    // what belongs to the old run and keeps the rest of the till, such as its product.
    const shop = { ...till, ...(await till.restart()) }
    const { request } = shop
    expect(await request('zatca:alerts')).toMatchObject({ keyProblem: 'lost', pending: 0 })
    expect((await request('zatca:status')).keyProblem).toBe('lost')
    // The sale goes through without a usable key and merely gets no e-invoice yet. It is the one
    // that `retry-now` counts as issued below.
    const sale = await sell(shop, [{ productId: till.tea }])
    expect(await shop.einvoicing.issuance.processSaleForZatca(sale.id)).toMatchObject({
      reason: 'not_onboarded',
    })

    await linkAnew(shop, gateway)
    {
      using _later = testClock(new Date(Date.now() + 120_000).toISOString())
      expect(await request('zatca:retry-now')).toMatchObject({ resent: 0, issued: 1 })
    }
    // The old device's second e-invoice stays 'submitted', since `resent` was 0. The new device
    // doesn't continue at 3 but starts its own chain at 1.
    expect(allRecords(shop.db).map(({ icv, status }) => [icv, status])).toEqual([
      [1, 'accepted'],
      [2, 'submitted'],
      [1, 'accepted'],
    ])
    expect(loadDevice(shop.db, till.deviceId)).toMatchObject({ isActive: false, currentIcv: 2 })

    // One more start must neither remove the file that was set aside nor add another: the
    // comparison below expects exactly one, with the damaged bytes.
    await till.restart()
    const folder = dirname(stateFileOf(till))
    const kept = readdirSync(folder).filter(name =>
      name.startsWith(`${till.deviceId}.production.enc.unusable-`),
    )
    expect(kept.map(name => readFileSync(join(folder, name)))).toEqual([damaged])
  },
)

test('while the disk does not give the keys, the shop can link itself anew, and what waited is sent later', async () => {
  await using gateway = await startTestGateway()
  const till = await tillWithWaiting(gateway)
  const [file, away] = [stateFileOf(till), join(till.userDataFolder, 'away')]
  renameSync(file, away)
  // A directory in the file's place makes the read fail, whereas a file that is merely absent
  // would count as 'lost'.
  mkdirSync(file) // reading it fails, for root as well
  const shop = { ...till, ...(await till.restart()) }
  expect(await shop.request('zatca:alerts')).toMatchObject({ keyProblem: 'unreadable', pending: 0 })
  await linkAnew(shop, gateway)

  // This works only on an empty directory that is still in its place, so it also shows that
  // linking anew has neither moved it nor written into it.
  rmdirSync(file)
  renameSync(away, file)
  // There is no restart in between: the old device's file is looked at again on request, and its
  // waiting e-invoice counts as pending once more.
  expect(await shop.request('zatca:alerts')).toMatchObject({ keyProblem: null, pending: 1 })
  expect(await shop.request('zatca:retry-now')).toMatchObject({ resent: 1, stillPending: 0 })
})

test('damage while the shop is open is mended by the next e-invoice', async () => {
  await using gateway = await startTestGateway()
  const till = await openTill(gateway, NO_HAND_OFF)
  await till.process(await till.sellTea())
  writeFileSync(stateFileOf(till), '')
  rmSync(join(dirname(stateFileOf(till)), '.fallback-key'))
  // The cached client still answers for the device, so no problem is reported although both files
  // are spoilt.
  expect((await till.request('zatca:alerts')).keyProblem).toBeNull()
  await till.process(await till.sellTea())
  const { request, einvoicing } = await till.restart()
  expect((await request('zatca:alerts')).keyProblem).toBeNull()
  // Two e-invoices were issued, so the next is 3. The restarted till can read its keys because the
  // second one wrote the state file anew.
  expect(einvoicing.manager.nextInChain(till.deviceId)).toMatchObject({ icv: 3 })
})

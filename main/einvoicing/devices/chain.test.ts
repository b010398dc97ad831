/*
 * Tests that a device's invoice counter and hash chain stay unbroken through failures, restarts
 * and restored databases. The state is held twice, in the database and in a state file outside it,
 * and the tests put one behind the other or damage the file. A test gateway receives the invoices,
 * and most tests end by checking that the counters it saw run on without a gap or a repeat.
 */
import { mkdirSync, readFileSync, rmdirSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import type { SecureStorage } from '#host/desktop-host.ts'
import { type Db, getDiagnostics, insertRow, openDatabase } from '#main/runtime/index.ts'
import { startTestGateway } from '#main/testing/gateway/test-gateway.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { chainAt } from '#main/testing/test-chain.ts'
import { testInvoice } from '#main/testing/test-invoice.ts'
import { keyring, lockedKeyring } from '#main/testing/test-keyring.ts'
import { openOnboardedShop } from '#main/testing/test-onboarded-shop.ts'
import { dataOf } from '#main/testing/test-onboarding.ts'
import type { EInvoicingServices } from '../services.ts'
import { zatcaAuditLogs } from '../tables.ts'
import { deviceMessages } from './device-messages.ts'
import { loadDevice } from './device-records.ts'
import { certificatesIn, stateFileOf } from './test-devices.ts'

/**
 * Signs and submits one test invoice; a result without data makes the promise reject, which the
 * tests below rely on.
 */
const issue = async ({ einvoicing, deviceId }: { einvoicing: EInvoicingServices; deviceId: string }) =>
  dataOf(await einvoicing.manager.submitInvoice(deviceId, testInvoice()))

/**
 * A copy in a file of its own, which later invoices in the shop's database don't touch.
 */
async function backUp(db: Db): Promise<Db> {
  const file = join(temporaryFolder(), 'backup.db')
  await db.copyTo(file)
  const backup = openDatabase(file)
  onTestFinished(() => backup.close())
  return backup
}

test('counter, hash and record are written together or not at all', async () => {
  await using gateway = await startTestGateway()
  const shop = await openOnboardedShop(gateway)
  const { db, deviceId } = shop
  const { manager } = shop.einvoicing
  const first = await issue(shop)
  const file = readFileSync(stateFileOf(shop))

  // The callback runs inside the signing transaction, so its throw has to undo its own insert
  // together with the new record and counter.
  const failing = manager.signAndRecord(deviceId, testInvoice(), tx => {
    insertRow(tx, zatcaAuditLogs, { entity: 'record', entityId: '-', action: 'sign', detail: '{}' })
    throw new Error('disk full')
  })
  await expect(failing).rejects.toThrow('disk full')
  // An invoice without lines fails by returning a result, not by throwing, and must leave just as
  // little behind.
  expect(await manager.signInvoice(deviceId, testInvoice({ lines: [] }))).toMatchObject({ success: false })
  expect(db.select().from(zatcaAuditLogs).all()).toEqual([])
  expect(readFileSync(stateFileOf(shop))).toEqual(file)
  // Still 2, with the first invoice's hash: neither failure used up a number.
  expect(manager.nextInChain(deviceId)).toEqual({ icv: 2, pih: first.signedInvoice.invoiceHash })

  // neither a caller's own counter nor two signings outside the issuance lock can break the chain
  const stale = testInvoice({ invoiceCounterValue: 1, previousInvoiceHash: btoa('x'.repeat(32)) })
  // Both start before either has finished. The first one's own counter and hash are ignored and it
  // becomes number 2; the second is rejected without taking a number, so the invoice after the
  // restart is number 3.
  const both = await Promise.allSettled([manager.submitInvoice(deviceId, stale), issue(shop)])
  expect(both.map(({ status }) => status)).toEqual(['fulfilled', 'rejected'])
  await issue(await shop.restart())
  expect(chainAt(gateway)).toEqual([1, 2, 3])
})

test('a restored database goes on where the device really was, with the certificate that it really has', async () => {
  await using gateway = await startTestGateway()
  const shop = await openOnboardedShop(gateway)
  const { deviceId } = shop
  await issue(shop)
  // The copy stands at counter 1 and holds the old certificate; two more invoices and a renewal
  // follow that it knows nothing of.
  const backup = await backUp(shop.db)
  await issue(shop)
  dataOf(await shop.einvoicing.manager.renewProductionCertificate(deviceId, gateway.newOtp('production')))
  await issue(shop)

  // The state file says 3 and the restored database 1, and the higher counter wins.
  await shop.restart({ db: backup })
  expect(getDiagnostics().map(({ message }) => message)).toContain(
    `device ${deviceId}: ICV moved forward 1 -> 3 from the secure state (database restored)`,
  )
  // A second start on the same database, after which the chain must go on with 4 and not jump
  // again.
  await issue(await shop.restart({ db: backup }))
  expect(chainAt(gateway)).toEqual([1, 2, 3, 4])
  // Token, activity and expiry of each certificate. The restored database must end up with the
  // renewed one, which it can't have had from the backup.
  const held = (db: Db) =>
    certificatesIn(db).map(row => [row.binarySecurityToken, row.isActive, row.expiresAt])
  expect(held(backup)).toEqual(held(shop.db))
})

test('a state file that missed an invoice catches up at the next start, so that a later restore is safe', async () => {
  await using gateway = await startTestGateway()
  const shop = await openOnboardedShop(gateway)
  const backup = await backUp(shop.db)
  await issue(shop)
  // A folder in the place of the temporary file blocks the write, while the invoice itself still
  // goes through.
  mkdirSync(`${stateFileOf(shop)}.tmp`) // makes writing the file fail, as a crash after the commit would
  await issue(shop)
  rmdirSync(`${stateFileOf(shop)}.tmp`)

  // The start that has to bring the file up to 2 from the database.
  await shop.restart()
  expect(loadDevice(shop.db, shop.deviceId)?.currentIcv).toBe(2)
  // The backup predates both invoices, so number 3 can only come from the file that has caught up.
  await issue(await shop.restart({ db: backup }))
  expect(chainAt(gateway)).toEqual([1, 2, 3])
})

test('a restore is also noticed when the keyring opens only after the start', async () => {
  await using gateway = await startTestGateway()
  let storage = keyring
  // Asks the variable at each call, so that the test can lock and unlock the keyring while the
  // shop is running.
  const secureStorage: SecureStorage = { ...keyring, isAvailable: () => storage.isAvailable() }
  const shop = await openOnboardedShop(gateway, { secureStorage })
  const backup = await backUp(shop.db)
  await issue(shop)

  storage = lockedKeyring
  const restored = await shop.restart({ db: backup })
  // With the keyring locked, issuing is refused, so no invoice goes out with a counter that the
  // restore has set back.
  await expect(issue(restored)).rejects.toThrow('Not onboarded')
  storage = keyring
  // The same running shop, not restarted: the state is compared once the keyring opens, and the
  // chain goes on with 2.
  await issue(restored)
  expect(chainAt(gateway)).toEqual([1, 2])
})

test('a state file that is damaged or gone is no new device, and works again once it is back', async () => {
  await using gateway = await startTestGateway()
  const linked = await openOnboardedShop(gateway)
  const { deviceId } = linked
  await issue(linked)
  const file = stateFileOf(linked)
  const intact = readFileSync(file)
  // Still a file, but its content can't be read as the device's state.
  writeFileSync(file, 'fallback:00:00:00')

  const shop = await linked.restart()
  const { manager } = shop.einvoicing
  // Remembered to show further down that none of the refused calls reached the gateway.
  const asked = gateway.requests.length
  expect(manager.onboardingState(deviceId)).toMatchObject({ egsState: {}, keyProblem: 'lost' })
  expect(manager.testConnection(deviceId)).toEqual({
    success: false,
    error: 'No production credentials — onboard first',
  })
  expect(() => manager.generateCsr(deviceId)).toThrow(deviceMessages.keysLost.ar)
  expect(await manager.onboard(deviceId, gateway.newOtp('production'))).toMatchObject({ success: false })
  await expect(issue(shop)).rejects.toThrow('Not onboarded')
  expect(gateway.requests).toHaveLength(asked)
  // The damaged file must stay as it was, since new keys written over it would end any hope of
  // recovery.
  expect(readFileSync(file, 'utf8')).toBe('fallback:00:00:00')

  rmSync(file)
  // With the file gone, the certificate on record still shows that the device is not new, so new
  // keys are refused.
  expect(() => manager.generateCsr(deviceId)).toThrow('صدرت شهادة')
  writeFileSync(file, intact)
  // Putting the intact file back is enough, without a restart, and the chain goes on with 2.
  await issue(shop)
  expect(chainAt(gateway)).toEqual([1, 2])
})

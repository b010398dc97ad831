/*
 * Takes devices from creation through onboarding and renewal to unlinking against a test gateway,
 * and checks after failures that rows and state files still agree. Each test opens its own gateway
 * and shop, so nothing carries over between tests. `shopWithNewDevice` stops at a device with a
 * key and no certificate; tests that need a production certificate begin with `openOnboardedShop`.
 * Faults come from the gateway's `misbehave`, from triggers that abort database writes, and from a
 * directory placed where a temporary file has to be written.
 */
import { mkdirSync, readFileSync, rmdirSync, writeFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { startTestGateway, type TestGateway } from '#main/testing/gateway/test-gateway.ts'
import { chainAt } from '#main/testing/test-chain.ts'
import { TEST_DEVICE_FORM } from '#main/testing/test-device-form.ts'
import { testInvoice } from '#main/testing/test-invoice.ts'
import { openOnboardedShop } from '#main/testing/test-onboarded-shop.ts'
import { dataOf, onboardDevice } from '#main/testing/test-onboarding.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { zatcaConfigurations, zatcaDevices } from '../tables.ts'
import { getActiveDevice } from './device-records.ts'
import { certificatesIn, refuseInserts, stateFileOf, stateFilesIn } from './test-devices.ts'

async function shopWithNewDevice({ baseUrl }: TestGateway, form = TEST_DEVICE_FORM) {
  const shop = await openTestShop({ zatcaGateway: { baseUrl }, appVersion: '2.1.0' })
  const { manager } = shop.einvoicing
  return { ...shop, manager, ...dataOf(manager.createDevice(form)) }
}

test('a new device has its serial, its seller and a key that can be replaced until it is certified', async () => {
  await using gateway = await startTestGateway()
  const { db, manager, deviceId, egsSerialNumber, csr } = await shopWithNewDevice(gateway)
  // The middle part repeats the `appVersion` the shop was opened with; the last is 36 characters
  // long, the length of a UUID.
  expect(egsSerialNumber).toMatch(/^1-KOLVENPOS\|2-2\.1\.0\|3-[\da-f-]{36}$/)
  expect(getActiveDevice(db)).toMatchObject({ id: deviceId, egsSerialNumber, currentIcv: 0, lastPih: null })
  expect(manager.onboardingState(deviceId)).toMatchObject({
    config: { id: 'default-production', crNumber: '1010101234', invoiceTypes: '1100', isEnabled: true },
    egsState: { csr },
  })
  const replaced = dataOf(manager.generateCsr(deviceId)).csr
  expect(replaced).not.toBe(csr)
  // Declined before the gateway is asked, because the device holds no production credentials. That
  // is why the onboarding below is still the gateway's first request.
  expect(await manager.renewProductionCertificate(deviceId, '123456')).toEqual({
    success: false,
    error: 'No production certificate yet — finish onboarding first',
  })

  const issued = dataOf(await manager.startOnboarding(deviceId, gateway.newOtp('production')))
  // The body must carry the second CSR: the replaced key, not the first one, is what gets
  // certified.
  expect(JSON.parse(gateway.requests[0]?.body ?? '')).toEqual({ csr: replaced })
  expect(issued).not.toHaveProperty('secret')
  expect(certificatesIn(db)).toMatchObject([
    { type: 'compliance', requestId: String(issued.requestId), expiresAt: expect.stringMatching(/Z$/) },
  ])
  // Refused by throwing, with a message that a certificate was issued: a new key would no longer
  // match that certificate.
  expect(() => manager.generateCsr(deviceId)).toThrow('صدرت شهادة')
})

test('a device whose creation fails leaves nothing behind, and the one before goes on issuing', async () => {
  await using gateway = await startTestGateway()
  const { db, manager, deviceId, userDataFolder } = await shopWithNewDevice(gateway)
  // A function, so that both tables are read afresh for each comparison.
  const stored = () => [db.select().from(zatcaDevices).all(), db.select().from(zatcaConfigurations).all()]
  const before = stored()
  // An industry of one space counts as not filled in. The changed city would show up in the
  // comparison below if the seller's configuration were written before the form is checked.
  expect(manager.createDevice({ ...TEST_DEVICE_FORM, city: 'جدة', industry: ' ' })).toMatchObject({
    success: false,
    error: expect.stringContaining('industry is required'),
  })
  // The shop has a configuration for production only, so a simulation device needs a new row, and
  // that insert is what fails.
  refuseInserts(db, 'ZatcaConfiguration')
  expect(() => manager.createDevice({ ...TEST_DEVICE_FORM, environment: 'simulation' })).toThrow('disk full')
  expect(stored()).toEqual(before)
  expect(stateFilesIn(userDataFolder)).toEqual([`${deviceId}.production.enc`])
})

test('a renewal that is refused or cannot be saved leaves the old key and certificate in use', async () => {
  await using gateway = await startTestGateway()
  const shop = await openOnboardedShop(gateway)
  const { db, deviceId } = shop
  const { manager } = shop.einvoicing
  const renew = () => manager.renewProductionCertificate(deviceId, gateway.newOtp('production'))
  // Covers the certificate rows, the decrypted state and the raw bytes of the file, so a change in
  // any one of them is noticed.
  const held = () => [certificatesIn(db), manager.onboardingState(deviceId), readFileSync(stateFileOf(shop))]
  const before = held()

  // The certificate is issued for a different key. `verifyIssued` turns it down before `persist`
  // is reached, so neither file nor row is touched.
  gateway.misbehave({ kind: 'flawed-certificate', otherKey: true })
  expect(await renew()).toEqual({
    success: false,
    error: 'رُفضت الشهادة الصادرة ولم تُحفظ: المفتاح العام في الشهادة لا يطابق مفتاح هذا الجهاز.',
  })
  // A directory under the temporary file's name makes writing the state file fail. The file is
  // written before the row, so no row may appear either.
  mkdirSync(`${stateFileOf(shop)}.tmp`)
  await expect(renew()).rejects.toThrow()
  rmdirSync(`${stateFileOf(shop)}.tmp`)
  expect(held()).toEqual(before)
  // Signing still works with the old key and takes counter 1.
  dataOf(await manager.submitInvoice(deviceId, testInvoice()))

  // the row is missed, the old one stays active, and the next start puts that right
  refuseInserts(db, 'ZatcaCertificate')
  // This time the state file was already written when the insert fails, so the file holds the new
  // certificate while the rows still name the old one.
  await expect(renew()).rejects.toThrow('disk full')
  expect(certificatesIn(db)).toEqual(before[0])
  // Must go before the restart, which has to insert the very row that was refused.
  db.execute('DROP TRIGGER "full"')
  const { manager: restarted } = (await shop.restart()).einvoicing
  // The skipped first row is the compliance certificate. Of the two production rows, the one whose
  // token matches the state file must now be active.
  expect(certificatesIn(db).slice(1)).toMatchObject([
    { isActive: false },
    {
      isActive: true,
      binarySecurityToken: restarted.onboardingState(deviceId)?.egsState.productionCertificate,
    },
  ])
  dataOf(await restarted.submitInvoice(deviceId, testInvoice()))
  // The chain runs on over the renewal and the restart: a new certificate does not start the
  // counter again.
  expect(chainAt(gateway)).toEqual([1, 2])
})

test('a failed certificate call tells neither the secret in its answer nor the one-time password', async () => {
  await using gateway = await startTestGateway()
  const { manager, deviceId } = await shopWithNewDevice(gateway)
  // The two answers are used up in order, one by each call in the loop. This one has a secret but
  // no token, so it fails although its status is 200.
  gateway.misbehave({ kind: 'answer', status: 200, body: { requestID: 1, secret: 'sesame' } })
  gateway.misbehave({ kind: 'answer', status: 400, body: { errors: ['OTP 481516 has expired'] } })
  for (const error of [
    'compliance response missing binarySecurityToken or secret',
    'OTP [hidden] has expired',
  ])
    expect(await manager.startOnboarding(deviceId, '481516')).toEqual({ success: false, error })
})

test('onboarding in one go works in the sandbox; elsewhere the spent password still leaves its certificate', async () => {
  await using gateway = await startTestGateway()
  const sandbox = await shopWithNewDevice(gateway, { ...TEST_DEVICE_FORM, environment: 'sandbox' })
  // Passes without any compliance check in between, and with a password that `newOtp` did not hand
  // out.
  dataOf(await sandbox.manager.onboard(sandbox.deviceId, '123456'))
  expect(sandbox.manager.testConnection(sandbox.deviceId)).toEqual({ success: true })

  const { db, manager, deviceId } = await shopWithNewDevice(gateway)
  expect(await manager.onboard(deviceId, gateway.newOtp('production'))).toMatchObject({
    error: expect.stringContaining('Missing-ComplianceSteps'),
  })
  // The first half was stored by its own `obtainCertificate` call, so the refusal of the second
  // half does not undo it.
  expect(certificatesIn(db)).toMatchObject([{ type: 'compliance' }])
})

test('unlinking removes every secret, and fails for as long as one stays', async () => {
  await using gateway = await startTestGateway()
  const older = await openOnboardedShop(gateway)
  const { db, userDataFolder } = older
  const { manager } = older.einvoicing
  // Holds just the two fields by which `stateFileOf` finds a file; both devices belong to the same
  // shop.
  const newer = { userDataFolder, deviceId: await onboardDevice(manager, gateway) }
  mkdirSync(`${stateFileOf(older)}.tmp`) // can't be deleted as a file

  // The older device's files can't all be removed, so the call throws, and the newer device must
  // still be active and able to sign.
  expect(() => manager.unlinkAll()).toThrow('لم يكتمل فك الربط')
  expect(getActiveDevice(db)?.id).toBe(newer.deviceId)
  dataOf(await manager.signInvoice(newer.deviceId, testInvoice()))
  rmdirSync(`${stateFileOf(older)}.tmp`)
  // A leftover temporary file can hold secrets as well, so unlinking has to remove it too.
  writeFileSync(`${stateFileOf(newer)}.tmp`, 'left by a crash')

  // Not awaited on purpose: its first checks pass while the device is still linked, and the
  // unlinking below happens while the gateway's answer is outstanding. `obtainCertificate` then
  // loads the row again and drops the certificate.
  const renewal = manager.renewProductionCertificate(newer.deviceId, gateway.newOtp('production'))
  // The calls run from left to right; the second finds nothing left to unlink and answers 0
  // instead of failing.
  expect([manager.unlinkAll(), manager.unlinkAll()]).toEqual([{ devices: 2 }, { devices: 0 }])
  expect(await renewal).toMatchObject({ success: false, error: expect.stringContaining('فُكّ ربط') })
  expect(() => manager.generateCsr(newer.deviceId)).toThrow('فُكّ ربط')
  expect(stateFilesIn(userDataFolder)).toEqual([])
  expect(manager.hasProductionCredentials(newer.deviceId)).toBe(false)
  expect(db.select().from(zatcaConfigurations).all()).toEqual([])
  // Certificate rows outlive the unlinking: two devices with a compliance and a production
  // certificate each. The dropped renewal added none.
  expect(certificatesIn(db)).toHaveLength(4)
})

test('an unlinking that fails keeps the keys, and one that succeeds leaves none, whatever comes between', async () => {
  await using gateway = await startTestGateway()
  const shop = await openOnboardedShop(gateway)
  const { db, deviceId, userDataFolder } = shop
  const { manager } = shop.einvoicing
  const file = readFileSync(stateFileOf(shop))
  // Unlinking changes the device's row, so this trigger aborts updates, where `refuseInserts`
  // would not get in its way.
  db.execute(
    `CREATE TEMP TRIGGER "full" BEFORE UPDATE ON "ZatcaDevice" BEGIN SELECT RAISE(ABORT, 'disk full'); END`,
  )
  expect(() => manager.unlinkAll()).toThrow('disk full')
  db.execute('DROP TRIGGER "full"')
  expect(manager.hasProductionCredentials(deviceId)).toBe(true)

  // Also left running, so that the device is unlinked between the loading of its key and the
  // commit. The signing must reject, and must not write the state file back.
  const signing = manager.signInvoice(deviceId, testInvoice())
  manager.unlinkAll()
  await expect(signing).rejects.toThrow('unlinked')
  expect(stateFilesIn(userDataFolder)).toEqual([])

  writeFileSync(stateFileOf(shop), file) // as after a crash between the row and the file
  // The row says the device is unlinked, so the start deletes the file that was put back.
  await shop.restart()
  expect(stateFilesIn(userDataFolder)).toEqual([])
})

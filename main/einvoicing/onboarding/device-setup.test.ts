/*
 * Exercises creating a device, renewing its key and unlinking it, through the same requests that
 * the application makes. The tests look at the reply, the stored state and the journal together,
 * since a refusal must leave a row but no device. Storage faults are staged by putting directories
 * where the code expects files. A gateway is started just for the test that needs an issued
 * certificate.
 */
import { mkdirSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { companyProfiles } from '#main/documents/tables.ts'
import { findRow } from '#main/runtime/index.ts'
import { startTestGateway } from '#main/testing/gateway/test-gateway.ts'
import { TEST_DEVICE_FORM } from '#main/testing/test-device-form.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { sha256 } from '../devices/certificates/certificate-token.ts'
import { journalOf, shopWithDevice } from './test-portal.ts'

test('a new device fills what the company profile leaves empty or wrong, and nothing else', async () => {
  const shop = await openTestShop()
  // One field is good, one is blank though not empty, and one is too short to be a VAT number. The
  // good one must survive, and the other two must be taken from the form.
  shop.db.execute(
    `UPDATE "CompanyProfile" SET "legalName" = 'Palm Ltd', "street" = ' ', "vatNumber" = '31012'`,
  )
  // The number has to be stored without its spaces, and the missing invoice type has to appear in
  // the journal as '1100'.
  const form = { ...TEST_DEVICE_FORM, crNumber: ' 1010101234 ', invoiceType: undefined }
  const { deviceId, egsSerialNumber, csr } = await shop.request('zatca:create-device', form)
  expect(egsSerialNumber).toMatch(/^1-KOLVENPOS\|2-.+\|3-.{36}$/)
  expect(findRow(shop.db, companyProfiles, 'default')).toMatchObject({
    name: 'My Store',
    legalName: 'Palm Ltd',
    street: form.street,
    crNumber: '1010101234',
    vatNumber: form.vatNumber,
  })
  const address = '2322 طريق الملك فهد, العليا, الرياض 12211'
  expect(await journalOf(shop)).toMatchObject([
    {
      action: 'device.create.ok',
      deviceId,
      detail: { egsSerialNumber, address, invoiceTypes: '1100', csrSha256: sha256(csr) },
    },
  ])
})

// The first form fails the schema, which gives a "refused" row with all its issues. The second
// passes the schema and is turned down by the manager, which gives a "fail" row. Both reach the
// caller with the same error code.
test.each([
  [
    { crNumber: ' 1010-1234 ', postalCode: '1221' },
    'SELLER_CR_REQUIRED',
    {
      action: 'device.create.refused',
      detail: { issues: ['crNumber: SELLER_CR_REQUIRED', 'postalCode: POSTAL_CODE_5_DIGITS'] },
    },
  ],
  [{ egsSerialNumber: '1-a|2-b\n|3-c' }, 'egsSerialNumber must match', { action: 'device.create.fail' }],
])('a form with %o is refused and journaled, and leaves no device', async (changes, message, row) => {
  const shop = await openTestShop()
  await expect(
    shop.request('zatca:create-device', { ...TEST_DEVICE_FORM, ...changes }),
  ).rejects.toMatchObject({
    code: 'VALIDATION_FAILED',
    message: expect.stringContaining(message),
  })
  // The length is compared too, so the refusal leaves exactly one row.
  expect(await journalOf(shop)).toMatchObject([{ ...row, deviceId: null }])
  expect(await shop.request('zatca:status')).toMatchObject({ device: null, config: null })
})

test('a device whose keys cannot be stored is refused with the folder that fails', async () => {
  const shop = await openTestShop()
  const folder = join(shop.userDataFolder, 'zatca')
  mkdirSync(join(folder, '.fallback-key'), { recursive: true }) // can't be read as a file
  await expect(shop.request('zatca:create-device', TEST_DEVICE_FORM)).rejects.toMatchObject({
    code: 'VALIDATION_FAILED',
    message: expect.stringContaining(folder),
  })
  // Failing to store the keys must not leave a device row behind.
  expect(await shop.request('zatca:status')).toMatchObject({ device: null })
})

test('a device gets a new key only until a certificate is issued for it', async () => {
  await using gateway = await startTestGateway()
  const shop = await shopWithDevice(gateway)
  const { deviceId, request } = shop
  // Reads the key from the manager, since the replies contain just the signing request.
  const key = () => shop.einvoicing.manager.onboardingState(deviceId)?.egsState.privateKey
  const first = key()
  const { csr } = await request('zatca:generate-csr', { deviceId })
  const second = key()
  expect(second).not.toBe(first)
  // The first step has a certificate issued for the second key. Replacing that key now would leave
  // the certificate without its match.
  await shop.start()
  await expect(request('zatca:generate-csr', { deviceId })).rejects.toThrow('صدرت شهادة لهذا الجهاز')
  expect(key()).toBe(second)
  // The hash ties the row to the request that was returned. The refused row gives its reason in
  // English, while the caller gets the Arabic message.
  expect((await journalOf(shop)).filter(({ action }) => action.startsWith('csr'))).toMatchObject([
    { action: 'csr.generate.ok', detail: { csrSha256: sha256(csr) } },
    {
      action: 'csr.generate.refused',
      detail: { reasons: ['certificate already issued for the current key'] },
    },
  ])
  await expect(request('zatca:generate-csr', { deviceId: 'nobody' })).rejects.toThrow('الجهاز غير موجود.')
})

test('the journal says which devices were unlinked, and which kept their secrets', async () => {
  const shop = await openTestShop()
  const create = async () => (await shop.request('zatca:create-device', TEST_DEVICE_FORM)).deviceId
  const [older, newer] = [await create(), await create()]
  // A directory can't be removed like a file, so unlinking fails for the newer device while the
  // older one goes through.
  const undeletable = join(shop.userDataFolder, 'zatca', `${newer}.enc`)
  mkdirSync(undeletable)
  await expect(shop.request('zatca:unlink')).rejects.toThrow('لم يكتمل فك الربط')
  rmSync(undeletable, { recursive: true })
  // The earlier attempt did unlink the older device, so one is left, and a further call finds
  // none.
  expect(await shop.request('zatca:unlink')).toEqual({ devices: 1 })
  expect(await shop.request('zatca:unlink')).toEqual({ devices: 0 })
  // Two creation rows are cut off. The first call leaves a row for each device, the second one for
  // the device that was left, and the third a row without a device.
  expect((await journalOf(shop)).slice(2)).toMatchObject([
    { action: 'unlink.fail', deviceId: newer },
    { action: 'unlink.ok', deviceId: older, detail: { devicesUnlinked: 1 } },
    { action: 'unlink.ok', deviceId: newer, detail: { environment: 'production', lastIcv: 0 } },
    { action: 'unlink.ok', deviceId: null, detail: { egsSerialNumber: null, devicesUnlinked: 0 } },
  ])
})

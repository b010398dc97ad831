/*
 * Tests what the portal is told through its request channels: the state of the gateway address,
 * the figures and lists of e-invoices, and the state of a device's keys on the disk. The last test
 * damages the key file step by step and then restores it, so its steps depend on their order.
 */
import { mkdirSync, readFileSync, rmdirSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { insertRow } from '#main/runtime/index.ts'
import { startTestGateway } from '#main/testing/gateway/test-gateway.ts'
import { insertDevice, insertEInvoice } from '#main/testing/test-e-invoice.ts'
import { openOnboardedShop } from '#main/testing/test-onboarded-shop.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { sell, startShift } from '#main/testing/test-sale.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { deviceMessages } from '../devices/device-messages.ts'
import { zatcaQueue } from '../tables.ts'

// The second and third address differ only in the scheme, so plain http alone makes an address
// invalid.
test.each([
  ['', 'not_set'],
  ['http://gateway.example', 'invalid'],
  ['https://gateway.example', null],
])('a new shop with the gateway address "%s" is told: %s', async (baseUrl, gatewayProblem) => {
  const shop = await openTestShop({ zatcaGateway: { baseUrl } })
  expect(await shop.request('zatca:status')).toEqual({
    device: null,
    config: null,
    certificate: null,
    stats: { totalInvoices: 0, pending: 0, lastInvoiceAt: null },
    gatewayProblem,
    keyProblem: null,
  })
})

test('the status counts the e-invoices of the device in use; the lists show those of all, newest first', async () => {
  const shop = await openTestShop()
  const { db, request } = shop
  await startShift(shop)
  const productId = await createProduct(shop, { sellingPrice: 10, initialStock: 9 })
  const newSale = async () => (await sell(shop, [{ productId }])).id
  const [earlier, deviceId] = [insertDevice(db), insertDevice(db)]
  // The second and third record share counter 2, so only the order of insertion tells which is the
  // newest of the device.
  const records = [
    { id: 'e1', deviceId, icv: 1, status: 'submitted' },
    { id: 'e2', deviceId, icv: 2, status: 'failed' },
    { id: 'e3', deviceId, icv: 2, status: 'accepted' },
    { id: 'e4', deviceId: earlier, icv: 9, status: 'submitted' },
  ] as const
  // The index serves as the minute, so the times rise in the order of insertion. Each record gets
  // a sale of its own.
  for (const [minute, record] of records.entries())
    insertEInvoice(db, { ...record, saleId: await newSale(), createdAt: `2027-03-01T09:0${minute}:00.000Z` })
  // Three records belong to this device, and only "e1" of them is still waiting. "e4" waits too
  // and is newer, but it belongs to the other device, so the last time is that of "e3", 09:02.
  expect(await request('zatca:status')).toMatchObject({
    device: { id: deviceId },
    stats: { totalInvoices: 3, pending: 1, lastInvoiceAt: '2027-03-01T09:02:00.000Z' },
  })
  expect((await request('zatca:invoices')).map(({ id }) => id)).toEqual(['e4', 'e3', 'e2', 'e1'])
  db.transaction(tx => insertRow(tx, zatcaQueue, { invoiceId: 'e1' }))
  expect(await request('zatca:queue')).toMatchObject([{ retryCount: 0, invoice: { id: 'e1', icv: 1 } }])
})

test('keys that the disk does not give are reported, and no step replaces them', async () => {
  await using gateway = await startTestGateway()
  const first = await openOnboardedShop(gateway)
  const file = join(first.userDataFolder, 'zatca', `${first.deviceId}.production.enc`)
  // Kept in memory, because the end of the test puts the very same keys back.
  const intact = readFileSync(file)
  rmSync(file)
  const { deviceId, request } = await first.restart()
  // Asks anew each time, since the file changes between the questions.
  const keyProblem = async () => (await request('zatca:status')).keyProblem
  expect(await keyProblem()).toBe('lost')

  mkdirSync(file) // reading it fails, for root as well
  expect(await keyProblem()).toBe('unreadable')
  await expect(request('zatca:generate-csr', { deviceId })).rejects.toThrow(deviceMessages.keysUnreadable.ar)
  // These channels answer with a failure as their result, whereas the request for a CSR above
  // rejects. Both carry the same message.
  for (const channel of ['zatca:start-onboarding', 'zatca:finish-onboarding', 'zatca:renew'] as const)
    expect(await request(channel, { deviceId, otp: '123456' })).toEqual({
      success: false,
      error: deviceMessages.keysUnreadable.ar,
    })

  // The folder has the file's name and must go before the file can be written.
  rmdirSync(file)
  writeFileSync(file, intact)
  // The shop wasn't restarted after the file came back, so an earlier failure to read it must not
  // be remembered.
  expect(await keyProblem()).toBeNull()
})

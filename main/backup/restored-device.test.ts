/*
 * Checks that e-invoicing records made after a backup outlive a restore of it. Each test makes the
 * backup first, adds a device, restores, and opens the folder again to see what was carried over
 * from the replaced database.
 */
import { expect, onTestFinished, test } from 'vitest'
import { zatcaDevices, zatcaInvoices } from '#main/einvoicing/tables.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { insertDevice, insertEInvoice } from '#main/testing/test-e-invoice.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { sell, startShift } from '#main/testing/test-sale.ts'
import { damageTables, openBackedUpShop } from './test-backed-up-shop.ts'

test('a shop that is restored from before its onboarding keeps its e-invoicing device', async () => {
  const folder = temporaryFolder()
  const shop = await openBackedUpShop(folder)
  const { id: backupId } = await shop.request('backup:create')
  // The backup knows nothing of this device. Its counter must come along at 7, not start again.
  const id = insertDevice(shop.db, { currentIcv: 7, lastPih: 'hash' })
  await shop.request('backup:restore', { backupId, confirmationPhrase: 'RESTORE' })
  await shop.relaunched

  const next = await openBackedUpShop(folder)
  onTestFinished(() => next.close())
  expect(next.db.select().from(zatcaDevices).all()).toMatchObject([{ id, currentIcv: 7, isActive: true }])
})

// Sale, device and e-invoice are all younger than the backup, so they can only come from the
// damaged database.
test('damage in one table loses neither the device nor an e-invoice that still waits', async () => {
  const folder = temporaryFolder()
  const shop = await openBackedUpShop(folder)
  await startShift(shop)
  const { id: backupId } = await shop.request('backup:create')
  const { id: saleId } = await sell(shop, [{ productId: await createProduct(shop) }])
  const deviceId = insertDevice(shop.db, { currentIcv: 1 })
  insertEInvoice(shop.db, { saleId, deviceId, status: 'submitted' })
  await damageTables(shop, 'ZatcaAuditLog')

  const damaged = await openBackedUpShop(folder)
  // No invoice number is typed: the counters are intact, so the open shop still knows them.
  await damaged.request('backup:restore', { backupId, confirmationPhrase: 'RESTORE' })
  const next = await openBackedUpShop(folder)
  onTestFinished(() => next.close())
  expect(next.db.select().from(zatcaDevices).all()).toMatchObject([{ id: deviceId, isActive: true }])
  expect(next.db.select().from(zatcaInvoices).all()).toMatchObject([{ saleId, status: 'submitted' }])
})

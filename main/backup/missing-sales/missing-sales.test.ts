/*
 * Plays a crash that loses the database's log and checks with which number the shop goes on and
 * what its owner is told. `killedShop` makes three sales, `copyWithoutLog` takes the folder as the
 * crash would leave it, and the copy is opened as the next start. The tests differ in which files
 * beside the database are left to tell the last number.
 */
import { cpSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { DeviceStateFiles } from '#main/einvoicing/index.ts'
import { zatcaCertificates, zatcaDevices } from '#main/einvoicing/tables.ts'
import { updateRow } from '#main/runtime/index.ts'
import { sales } from '#main/sales/tables.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { insertDevice } from '#main/testing/test-e-invoice.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { sell, startShift } from '#main/testing/test-sale.ts'
import { openBackedUpShop } from '../test-backed-up-shop.ts'

async function open(folder: string) {
  const shop = await openBackedUpShop(folder)
  onTestFinished(() => shop.close())
  return shop
}

/** A shop with a linked device that closed after its first sale, and was killed after its third. */
async function killedShop() {
  const folder = temporaryFolder()
  const first = await open(folder)
  const productId = await createProduct(first, { initialStock: 100 })
  await startShift(first)
  const deviceId = insertDevice(first.db, { currentIcv: 1, lastPih: 'first' })
  first.db.transaction(tx =>
    tx.insert(zatcaCertificates).values({ deviceId, type: 'production', binarySecurityToken: 'token' }).run(),
  )
  await sell(first, [{ productId }])
  // Closing brings the log into the database file, so the first sale is there even without the
  // log. The next two are made in a shop that stays open, and are lost with it.
  await first.close()

  const shop = await open(folder)
  for (let sale = 0; sale < 2; sale++) await sell(shop, [{ productId }])
  // The counter is set by hand, in the database and in the device's own file. Without the log the
  // row falls back to 1 while the file still says 3, which shows that two documents are missing.
  shop.db.transaction(tx => updateRow(tx, zatcaDevices, deviceId, { currentIcv: 3, lastPih: 'third' }))
  new DeviceStateFiles(folder).saveEncryptedState(deviceId, 'production', {
    egsState: {},
    invoiceCounter: 3,
    previousInvoiceHash: 'third',
  })
  return {
    shop,
    folder,
    productId,
    // Sells the same product in whichever shop is given, and returns the number of the invoice.
    sellIn: async (next: typeof shop) => (await sell(next, [{ productId }])).invoiceNumber,
  }
}

/** What lies in the shop's folder after a crash, but for the database's log. */
function copyWithoutLog(folder: string): string {
  const copy = temporaryFolder()
  // SQLite keeps its log in the `-wal` file and the index of it in `-shm`; both stay behind.
  cpSync(folder, copy, { recursive: true, filter: path => !/-(wal|shm)$/.test(path) })
  return copy
}

test('invoices go on above those that were lost with the log, and the owner is told once', async () => {
  const { shop, folder, sellIn } = await killedShop()
  // The first sale, the only one that the copy still holds. The notice must count from its time.
  const [kept] = shop.db.select().from(sales).all()
  const copy = copyWithoutLog(folder)
  const next = await open(copy)
  expect(await next.request('missing-sales:find')).toMatchObject({
    lastInvoice: 'INV-000003',
    isCertain: true,
  })
  // The note beside the database knows number 3, so there is no gap.
  expect(await sellIn(next)).toBe('INV-000004')
  await next.close()

  const later = await open(copy)
  // Asked for in a later run, and after another sale: the notice stays until somebody confirms it.
  expect((await later.request('missing-sales:find'))?.since).toBe(kept?.completedAt)
  await later.request('missing-sales:confirm')
  await later.close()
  const last = await open(copy)
  expect(await last.request('missing-sales:find')).toBeNull()
  expect(await sellIn(last)).toBe('INV-000005')
})

// The gap is 10,000 above the highest number still known. The database alone knows 1, so 10,001 is
// taken as the last and INV-010002 follows. The backup was made after the third sale, so there it
// is 10,003 and INV-010004. With nothing left to prove a loss, the notice isn't certain.
test.each([
  ['the e-invoicing state', ['backups'], 'INV-010002', true],
  ['a backup', ['zatca'], 'INV-010004', true],
  // as on another computer
  ['nothing', ['backups', 'zatca'], 'INV-010002', false],
])(
  'without its note, a shop whose log was lost leaves a gap, also if %s is left',
  async (_, gone, number, isCertain) => {
    const { shop, folder, sellIn } = await killedShop()
    await shop.request('backup:create')
    const copy = copyWithoutLog(folder)
    // Without `force`, `rmSync` throws if a name doesn't exist, so a renamed file can't turn a
    // case into one that removes nothing.
    for (const name of ['brisk-counter-numbers.json', 'mirror', ...gone])
      rmSync(join(copy, name), { recursive: true })
    const next = await open(copy)
    expect(await next.request('missing-sales:find')).toMatchObject({ isCertain })
    expect(await sellIn(next)).toBe(number)
  },
)

test('a crash that lost nothing leaves neither a gap nor a notice', async () => {
  const { folder, sellIn } = await killedShop()
  const copy = temporaryFolder()
  // This time the log comes along, so all three sales can be read and the next number is 4.
  cpSync(folder, copy, { recursive: true })
  const next = await open(copy)
  expect(await next.request('missing-sales:find')).toBeNull()
  expect(await sellIn(next)).toBe('INV-000004')
})

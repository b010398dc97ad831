/*
 * Checks what e-invoicing carries from one track to the other, though each has a database of its
 * own. The tests enter a track by starting the till, choosing and starting again, and then look at
 * the database that the last start opened. Between entries they swap or ruin files to play a
 * restore or damage, so the order of starts, stops and file changes matters as much as the
 * invoices.
 */
import { mkdirSync, rmSync } from 'node:fs'
import { expect, test } from 'vitest'
import type { BusinessTrack } from '#contract/business-track.ts'
import { createShopServices } from '#main/assembly/index.ts'
import { zatcaCertificates, zatcaDevices } from '#main/einvoicing/tables.ts'
import { BackgroundJobs, type Db, openDatabase, updateRow } from '#main/runtime/index.ts'
import { startTestGateway, type TestGateway } from '#main/testing/gateway/test-gateway.ts'
import { chainAt } from '#main/testing/test-chain.ts'
import { insertDevice, insertEInvoice } from '#main/testing/test-e-invoice.ts'
import { testInvoice } from '#main/testing/test-invoice.ts'
import { dataOf, onboardDevice } from '#main/testing/test-onboarding.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { sell, startShift } from '#main/testing/test-sale.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { employ } from '#main/testing/test-staff.ts'
import { TestDevice } from './test-device.ts'

const DATABASE = 'brisk-counter.db'

/** Starts the application, and again into the track if that isn't the open one. */
async function enter(till: TestDevice, track: BusinessTrack): Promise<Db> {
  // The database has to come from the second start: the first may still open the track that is
  // being left.
  await (await till.start()).choose(track)
  return (await till.start()).db
}

async function enterLinked(till: TestDevice, track: BusinessTrack, { baseUrl }: TestGateway) {
  const db = await enter(till, track)
  const jobs = new BackgroundJobs()
  const { einvoicing } = createShopServices(db, {
    jobs,
    userDataFolder: till.folder,
    zatcaGateway: { baseUrl },
  })
  // With the jobs stopped, no background work touches the chain between the test's own
  // submissions.
  await jobs.stop()
  return { db, manager: einvoicing.manager }
}

async function restore(till: TestDevice, track: BusinessTrack): Promise<void> {
  // The till must let go of the database before its folder is removed.
  till.stop()
  const backup = openDatabase(till.file('backup.db'))
  // The whole folder goes, so no side file of the newer database is left to be read with the older
  // copy.
  rmSync(till.file(track), { recursive: true })
  mkdirSync(till.file(track))
  await backup.copyTo(till.file(track, DATABASE))
  backup.close()
}

const activeTokens = (db: Db) =>
  db
    .select()
    .from(zatcaCertificates)
    .all()
    .filter(({ type, isActive }) => isActive && type === 'production')
    .map(({ binarySecurityToken }) => binarySecurityToken)

test('one chain runs through store and café, past a renewal, a restore and an unreadable database', async () => {
  await using gateway = await startTestGateway()
  const till = new TestDevice()
  let open = await enterLinked(till, 'retail', gateway)
  const deviceId = await onboardDevice(open.manager, gateway)
  // Reads `open` at each call, so the invoice is issued in the track entered last, while the
  // device id stays the same.
  const issue = async () => dataOf(await open.manager.submitInvoice(deviceId, testInvoice()))
  await issue()
  // The backup knows invoice 1 only. The café then issues 2 and renews the certificate, and the
  // store issues 3.
  await open.db.copyTo(till.file('backup.db'))

  open = await enterLinked(till, 'cafe', gateway)
  await issue()
  dataOf(await open.manager.renewProductionCertificate(deviceId, gateway.newOtp('production')))
  const renewed = activeTokens(open.db)
  open = await enterLinked(till, 'retail', gateway)
  await issue()

  // the store's backup knows neither of the last two invoices, and the café doesn't know the last
  await restore(till, 'retail')
  open = await enterLinked(till, 'cafe', gateway)
  expect(activeTokens(open.db)).toEqual(renewed)
  // This has to become 4, although the restored store stands at 1 and the café at 2: the count of
  // 3 must come from outside both databases.
  await issue()

  await (await till.start()).choose('retail')
  till.stop()
  rmSync(till.file('cafe'), { recursive: true })
  // A folder in the place of the database file can't be opened as a database, so the store has to
  // go on without the café's.
  mkdirSync(till.file('cafe', DATABASE), { recursive: true })
  open = await enterLinked(till, 'retail', gateway)
  await issue()
  // The store's backup is older than the renewal, so it can't be the source of these tokens.
  expect(activeTokens(open.db)).toEqual(renewed)
  // A track that counted on from its own database would show up here as a repeated number, such as
  // a second 2 after the restore.
  expect(chainAt(gateway)).toEqual([1, 2, 3, 4, 5])
})

test('an older backup of one track brings back no counter, device or certificate that the other has left behind', async () => {
  const till = new TestDevice()
  const store = await enter(till, 'retail')
  const deviceId = insertDevice(store, { currentIcv: 1, lastPih: 'first' })
  // This device has issued nothing, which shows that its being switched off carries over even
  // where no counter has moved.
  insertDevice(store)
  const certificate = { deviceId, type: 'production', binarySecurityToken: 'old' } as const
  store.transaction(tx => tx.insert(zatcaCertificates).values(certificate).run())
  await store.copyTo(till.file('backup.db'))

  const cafe = await enter(till, 'cafe')
  cafe.transaction(tx => {
    updateRow(tx, zatcaDevices, deviceId, { currentIcv: 2, lastPih: 'second' })
    // Without a `where`, this switches off both devices, and the next statement does so for all
    // certificates.
    tx.update(zatcaDevices).set({ isActive: false }).run()
    tx.update(zatcaCertificates).set({ isActive: false }).run()
  })
  // Makes the store the open track again, so the next start meets its older database first, with
  // counter 1 against the café's 2.
  await enter(till, 'retail')
  await restore(till, 'retail')

  const back = await enter(till, 'cafe')
  expect(back.select().from(zatcaDevices).all()).toMatchObject([
    { currentIcv: 2, lastPih: 'second', isActive: false },
    { currentIcv: 0, isActive: false },
  ])
  expect(activeTokens(back)).toEqual([])
})

test('whoever leaves a track hears of the e-invoices that still wait in it', async () => {
  const till = new TestDevice()
  const shop = await openTestShop({ db: await enter(till, 'retail') })
  // `openTestShop` employs nobody when it is given a database, so the single user who acts without
  // signing in is added here.
  await employ(shop.db, { owner: 'administrator' })
  await startShift(shop)
  const cart = [{ productId: await createProduct(shop) }]
  const sales = [await sell(shop, cart), await sell(shop, cart)]
  const stranded = await sell(shop, cart)
  await shop.jobs.stop()
  const deviceId = insertDevice(shop.db)
  for (const [index, { id }] of sales.entries())
    insertEInvoice(shop.db, { saleId: id, deviceId, status: index === 0 ? 'accepted' : 'submitted' })
  const unlinked = insertDevice(shop.db, { isActive: false })
  insertEInvoice(shop.db, { saleId: stranded.id, deviceId: unlinked, status: 'submitted' })

  await enter(till, 'cafe')
  await enter(till, 'retail')
  // Of three invoices one counts: the first is accepted, and the third belongs to an inactive
  // device. Going back from the café adds no second message, as nothing waits there.
  expect(till.told).toEqual([expect.stringMatching(/^E-invoices of the store .+: 1\. /)])
})

/*
 * Plays through restoring a backup while the shop has gone on since. Each test makes a copy, lets
 * the shop sell, issue or unlink, takes the e-invoicing over into the copy and goes on with the
 * restored shop. The gateway lives through the restore, so it shows which counters have really
 * arrived: a repeated or skipped one would break the chain.
 */
import { cpSync, readdirSync } from 'node:fs'
import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { expect, onTestFinished, test } from 'vitest'
import { applyBundledMigrations, type Db, now, openDatabase } from '#main/runtime/index.ts'
import { keepNumbersGoing } from '#main/settings/index.ts'
import { startTestGateway } from '#main/testing/gateway/test-gateway.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { chainAt } from '#main/testing/test-chain.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { MIGRATIONS } from '#main/testing/test-database.ts'
import { insertDevice, insertEInvoice } from '#main/testing/test-e-invoice.ts'
import { onboardDevice } from '#main/testing/test-onboarding.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { sell } from '#main/testing/test-sale.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { getActiveDevice } from '../devices/device-records.ts'
import { allRecords, insertTicket, NO_HAND_OFF, statuses } from '../issuance/test-till.ts'
import { zatcaConfigurations } from '../tables.ts'
import { keepEInvoicing } from './keep-e-invoicing.ts'

function openCopy(file: string): Db {
  const copy = openDatabase(file)
  onTestFinished(() => copy.close())
  return copy
}

async function backUp(db: Db): Promise<Db> {
  const file = join(temporaryFolder(), 'backup.db')
  await db.copyTo(file)
  return openCopy(file)
}

/** A shop that sells tea and issues e-invoices only when the test says so. */
async function openShop() {
  // The gateway shares the app's clock, which `round` moves ahead.
  const gateway = await startTestGateway(now)
  const options = { ...NO_HAND_OFF, zatcaGateway: { baseUrl: gateway.baseUrl } }
  // Replaced by `restore`. The members below look it up at each call, so a test keeps using the
  // same object before and after.
  let shop = await openTestShop(options)
  const tea = await createProduct(shop, { sellingPrice: 11.5, initialStock: 1000 })
  return {
    gateway,
    get db() {
      return shop.db
    },
    get manager() {
      return shop.einvoicing.manager
    },
    request: ((...args) => shop.request(...args)) as typeof shop.request,
    sellTea: (saleId?: string) => sell(shop, [{ productId: tea }], { saleId }),
    issue: (sale: { readonly id: string }) => shop.einvoicing.issuance.processSaleForZatca(sale.id),
    // The gateway drops the connection, so the invoice is signed and has its counter but stays
    // 'submitted'.
    async issueInOutage(sale: { readonly id: string }) {
      gateway.misbehave({ kind: 'hang-up' })
      return shop.einvoicing.issuance.processSaleForZatca(sale.id)
    },
    async restore(backup: Db): Promise<void> {
      // Document numbers and e-invoicing are taken over in one transaction, while the old shop's
      // database is still open to read from.
      backup.transaction(tx => {
        keepNumbersGoing(shop.db, tx)
        keepEInvoicing(shop.db, tx)
      })
      // The old shop's jobs must end before a second shop opens on the same user data folder.
      await shop.jobs.stop()
      shop = await openTestShop({ ...options, db: backup, userDataFolder: shop.userDataFolder })
    },
    /** A retry round two minutes later. */
    async round() {
      using _clock = testClock(new Date(Date.now() + 120_000).toISOString())
      // The `await` keeps the moved clock in force until the request is done; `using` lets go of
      // it on return.
      return await shop.request('zatca:retry-now')
    },
    [Symbol.asyncDispose]: () => gateway[Symbol.asyncDispose](),
  }
}

test('a shop whose backup is older than its device goes on issuing, and delivers what still waits', async () => {
  await using shop = await openShop()
  await shop.sellTea()
  // The backup has one sale and no device yet. Every counter in the current shop is therefore
  // newer than the backup, which counts from 0.
  const backup = await backUp(shop.db)
  const deviceId = await onboardDevice(shop.manager, shop.gateway)
  await shop.issue(await shop.sellTea())
  const lost = await shop.sellTea()
  await shop.issueInOutage(lost)
  const journal = await shop.request('zatca:onboarding-log')

  await shop.restore(backup)
  expect(getActiveDevice(shop.db)).toMatchObject({ id: deviceId, currentIcv: 2 })
  expect(await shop.request('zatca:onboarding-log')).toEqual(journal)
  // Of the two invoices issued since, only the one still waiting comes over, together with its
  // lost sale. The accepted one needs no delivery and its sale is not in the backup, so it is left
  // out.
  expect((await shop.request('zatca:monitor')).rows).toMatchObject([
    { invoiceNumber: lost.invoiceNumber, totalCents: 1150, status: 'submitted' },
  ])
  expect((await shop.request('sales:list-invoices', {})).total).toBe(1)
  expect(await shop.request('zatca:alerts')).toMatchObject({ pending: 1 })
  // the sale from before the onboarding isn't due
  expect(await shop.round()).toEqual({ resent: 1, issued: 0, stillPending: 0 })
  await shop.issue(await shop.sellTea())
  // Counter 1 was delivered before the restore, 2 by the retry round and 3 by the new sale.
  expect(chainAt(shop.gateway)).toEqual([1, 2, 3])
})

test('no sale is signed twice, and a ticket that was sold since can be sold again', async () => {
  await using shop = await openShop()
  await onboardDevice(shop.manager, shop.gateway)
  const waiting = await shop.sellTea()
  await shop.issueInOutage(waiting)
  // Completed but without an e-invoice in the backup. Both are signed afterwards, so the restored
  // shop must learn of it or it would sign them again.
  const unsigned = [await shop.sellTea(), await shop.sellTea()]
  const ticketId = insertTicket(shop.db)
  const backup = await backUp(shop.db)
  for (const sale of [waiting, ...unsigned]) await shop.issue(sale)
  // The ticket is sold only after the backup, and its invoice waits with counter 4.
  await shop.issueInOutage(await shop.sellTea(ticketId))

  await shop.restore(backup)
  // The first had been waiting in the backup and takes over its later answer. The next two are
  // added to sales that the backup has, and the last brings its sale along.
  expect(statuses(shop.db)).toEqual(['accepted', 'accepted', 'accepted', 'submitted'])
  // The lost sale comes back under another id, which leaves the ticket's id free for the sale
  // below.
  expect(allRecords(shop.db).map(({ saleId }) => saleId)).not.toContain(ticketId)
  expect(await shop.round()).toEqual({ resent: 1, issued: 0, stillPending: 0 })
  await shop.issue(await shop.sellTea(ticketId))
  expect(chainAt(shop.gateway)).toEqual([1, 2, 3, 4, 5])

  // the same backup once more
  const again = await backUp(backup)
  await shop.restore(again)
  expect(await shop.round()).toEqual({ resent: 0, issued: 0, stillPending: 0 })
})

test('an e-invoice waits on where another computer has issued one for the same sale', async () => {
  await using shop = await openShop()
  await onboardDevice(shop.manager, shop.gateway)
  const sale = await shop.sellTea()
  const backup = await backUp(shop.db)
  // The backup's sale already has an e-invoice from another device, so it no longer counts as
  // unissued. The waiting invoice is then kept with a sale of its own, and both records stand side
  // by side.
  insertEInvoice(backup, { saleId: sale.id, deviceId: insertDevice(backup, { isActive: false }) })
  await shop.issueInOutage(sale)
  await shop.restore(backup)
  expect(statuses(shop.db)).toEqual(['accepted', 'submitted'])
})

test('what was unlinked stays unlinked', async () => {
  await using shop = await openShop()
  await onboardDevice(shop.manager, shop.gateway)
  // The backup still has the active device and its seller. The restore must follow the current
  // shop, where both were given up.
  const backup = await backUp(shop.db)
  await shop.request('zatca:unlink')
  await shop.restore(backup)
  expect(getActiveDevice(shop.db)).toBeUndefined()
  expect(shop.db.select().from(zatcaConfigurations).all()).toEqual([])
})

test('a backup of an older version takes the device over too', async () => {
  await using shop = await openShop()
  const [folder, file] = [temporaryFolder(), join(temporaryFolder(), 'older.db')]
  // Migration names sort by time, so comparing them as text picks those before the given one.
  for (const name of readdirSync(MIGRATIONS).filter(name => name < '20261001174000'))
    cpSync(join(MIGRATIONS, name), join(folder, name), { recursive: true })
  applyBundledMigrations(file, folder)
  // The block closes this connection before the file is opened again for the takeover.
  {
    using older = new DatabaseSync(file)
    older.exec(`
      INSERT INTO "User" ("id", "username", "displayName", "passwordHash", "createdAt", "updatedAt")
      VALUES ('u', 'u', 'U', '', '', '')`)
  }
  const deviceId = await onboardDevice(shop.manager, shop.gateway)
  await shop.issueInOutage(await shop.sellTea())

  const backup = openCopy(file)
  // Takes over into the older tables directly, before the remaining migrations run.
  backup.transaction(tx => keepEInvoicing(shop.db, tx))
  backup.close()
  // The rest of the migrations run on a database that already holds the device and its waiting
  // invoice, and both have to come through.
  applyBundledMigrations(file, MIGRATIONS)
  const restored = openCopy(file)
  expect(getActiveDevice(restored)).toMatchObject({ id: deviceId, currentIcv: 1 })
  expect(statuses(restored)).toEqual(['submitted'])
})

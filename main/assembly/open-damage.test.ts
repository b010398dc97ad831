/*
 * Spoils single tables in a real database file, then checks what still works and who may close the
 * shop to go back. Damage in the sales leaves that decision to users with the right to it, and
 * only at the shop's own window. Damage in a table that signing in needs leaves it to everybody,
 * since nobody could show a right any more.
 */
import { sql } from 'drizzle-orm'
import { expect, test } from 'vitest'
import { failureMessages } from '#contract/messages/failure-messages.ts'
import { type Db, registerHandlers } from '#main/runtime/index.ts'
import { spoilTables } from '#main/testing/failing-disk/spoil-pages.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { sell, startShift } from '#main/testing/test-sale.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { openDamageHandlers } from './open-damage.ts'

/** A shop with an owner and two cashiers, in which the owner is signed in. */
async function openShop() {
  const shop = await openTestShop({ staff: { owner: 'administrator', sara: 'cashier', huda: 'cashier' } })
  const left: string[] = []
  // Notes the call instead of closing the shop, so the tests can tell whether and how often it was
  // allowed.
  const recover = async () => void left.push('left')
  registerHandlers(shop.router, openDamageHandlers({ client: shop.db }, shop.access, recover))
  await shop.signIn('owner')
  return { ...shop, left }
}

function spoil(db: Db, ...tables: string[]): void {
  // SQLite lists the main database first, and get takes the first row, so this is the shop's own
  // file.
  const { file } = db.get<{ file: string }>(sql`SELECT "file" FROM pragma_database_list`)
  // what is in the log or cached wouldn't be read from the file
  db.execute('PRAGMA wal_checkpoint(TRUNCATE); PRAGMA shrink_memory')
  spoilTables(file, ...tables)
}

test('damage in the sales stops them alone, and only who may restore backups can close the shop for it', async () => {
  const shop = await openShop()
  const productId = await createProduct(shop, { initialStock: 5 })
  await shop.signIn('sara')
  await startShift(shop)
  expect(await shop.request('damage:find')).toBeNull()
  await expect(shop.request('damage:recover')).rejects.toMatchObject({ code: 'AUTH_FORBIDDEN' })

  spoil(shop.db, 'Sale')
  await expect(sell(shop, [{ productId }])).rejects.toMatchObject({
    code: 'DATABASE_UNAVAILABLE',
    message: failureMessages.databaseDamaged.en,
    isRecorded: false,
  })
  // Sara may not decide this, so she is told who may: the owner, but not Huda, who is a cashier
  // too.
  expect(await shop.request('damage:find')).toEqual({ mayGoBack: false, whoMay: ['owner'] })
  await expect(shop.request('damage:recover')).rejects.toMatchObject({ code: 'AUTH_FORBIDDEN' })
  // Other tables lie in pages of their own, so the products can still be listed.
  expect((await shop.request('products:list', {})).items).toHaveLength(1)

  const browser = shop.openBrowser()
  await browser.signIn('owner')
  // The owner has the right, but not from a browser. Nobody else is named, as the right itself
  // isn't what is missing.
  expect(await browser.request('damage:find')).toEqual({ mayGoBack: false, whoMay: [] })
  // Both refused attempts must have stopped before anything was closed.
  expect(shop.left).toEqual([])
  await shop.signIn('owner')
  expect(await shop.request('damage:find')).toEqual({ mayGoBack: true, whoMay: [] })
  await shop.request('damage:recover')
  expect(shop.left).toEqual(['left'])
})

test.each(['User', 'AuthSession', 'AuditLog'])(
  'damage in the table %s keeps everybody out, who then may all go back',
  async table => {
    const shop = await openShop()
    // Signs out while the tables are still whole, so that nobody is signed in when the damage
    // comes.
    await shop.request('auth:logout')
    spoil(shop.db, table)
    await expect(shop.signIn('owner')).rejects.toMatchObject({
      code: 'DATABASE_UNAVAILABLE',
      message: failureMessages.databaseDamaged.en,
    })
    // Without a signed-in user there is no permission to check. Asking for one here would leave
    // the shop with no way back.
    expect(await shop.request('damage:find')).toEqual({ mayGoBack: true, whoMay: [] })
    await shop.request('damage:recover')
    expect(shop.left).toEqual(['left'])
  },
)

test('whoever is signed in when the damage shows can still sign out, and a saved session that is lost bars nobody', async () => {
  const shop = await openShop()
  spoil(shop.db, 'AuthSession')
  // Signing out must not throw, although the table that holds the session can't be read.
  await shop.request('auth:logout')
  // A session that can't be read counts as none, so the answer is null and not an error.
  expect(await shop.request('auth:restore')).toBeNull()
})

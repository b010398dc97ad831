/*
 * Runs the printing channels against a test shop and checks what is stored, returned and audited.
 * The tests cover the defaults of a new shop, what an omitted field does in each update, the VAT
 * number rules, rollback, access and a migration. Some write by SQL to reach states that the
 * channels refuse, such as a wrong VAT number from earlier data.
 */
import { cpSync } from 'node:fs'
import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { expect, test } from 'vitest'
import { formMessages } from '#contract/messages/form-messages.ts'
import { printingMessages } from '#contract/messages/printing-messages.ts'
import { applyBundledMigrations } from '#main/runtime/index.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { openTestCounter } from '../test-counter.ts'

const VAT_NUMBER = '310122393500003'

const DEFAULT_SETTINGS = {
  thermalPrinterName: null,
  a4PrinterName: null,
  defaultFormat: 'thermal',
  thermalPaperWidthMm: 80,
  autoPrintOnComplete: false,
  copies: 1,
}

test('a new shop has a company and settings, which the next start leaves alone', async () => {
  const { request, documents } = await openTestShop()
  const { company, settings } = await request('printing:get-config')
  expect(settings).toEqual(DEFAULT_SETTINGS)
  expect(company).toMatchObject({
    name: 'My Store',
    legalName: null,
    address: 'Main Street, Local Branch',
    footerText: 'Thank you for shopping with us.',
    hasLogo: false,
  })
  await request('printing:update-company', { name: 'Rose' })
  await request('printing:update-settings', { copies: 2 })
  // Takes the place of the next start, and must not put the defaults back over Rose and the two
  // copies.
  documents.seedDefaults()
  expect(await request('printing:get-config')).toMatchObject({
    company: { name: 'Rose' },
    settings: { copies: 2 },
  })
})

test('a company update replaces every text, and the logo only when it names one', async () => {
  const { request, audit } = await openTestCounter()
  const update = (fields: object) => request('printing:update-company', { name: 'Rose', ...fields })
  const logo = { logoData: 'AAAA', logoMimeType: 'image/png' }
  expect(await update({ ...logo, taxId: VAT_NUMBER, email: 'a@rose.sa' })).toMatchObject({
    taxId: VAT_NUMBER,
    hasLogo: true,
  })
  const cleared = { address: null, footerText: null, taxId: null, email: null }
  // The texts left out are cleared and an empty email comes back as null, while the logo of the
  // first update is still there.
  expect(await update({ email: '' })).toMatchObject({ ...cleared, hasLogo: true, logoMimeType: 'image/png' })
  // Null data takes the type with it, although the request names a type.
  expect(await update({ ...logo, logoData: null })).toMatchObject({ hasLogo: false, logoMimeType: null })
  // Data without a type doesn't count as a logo.
  expect(await update({ logoData: 'AAAA' })).toMatchObject({ hasLogo: false })
  // The record of the first update, hence the tax id that the later ones cleared.
  expect(audit()[0]).toEqual([
    'printing.company.update',
    'CompanyProfile',
    'default',
    { name: 'Rose', taxId: VAT_NUMBER },
  ])
})

test('only a valid VAT number comes onto the invoices, also as the tax id that stands in for it', async () => {
  const { request, db, preview } = await openTestCounter()
  const update = (fields: object) => request('printing:update-company', { name: 'Rose', ...fields })
  // In turn 14, 13 and 5 digits, then 15 digits that begin with 4 instead of 3.
  const wrong = [VAT_NUMBER.slice(1), VAT_NUMBER.slice(0, 13), '31012', `4${VAT_NUMBER.slice(1)}`]
  for (const number of wrong) {
    await expect(update({ vatNumber: number, phone: '1' })).rejects.toThrow(formMessages.vatNumber.en)
    // With an empty VAT number the tax id stands in, so the same values are refused with the tax
    // id's own message.
    await expect(update({ vatNumber: '', taxId: number })).rejects.toThrow(printingMessages.taxIdWrong.en)
  }
  // The phone sent along with the wrong VAT numbers wasn't stored either.
  expect((await request('printing:get-config')).company).toMatchObject({ name: 'My Store', phone: null })
  // beside a VAT number, the tax id stands on no invoice
  await update({ vatNumber: ` ${VAT_NUMBER} `, taxId: '7' })
  // Leaving out vatNumber clears it, so the tax id 7 would now stand in for it and is refused.
  await expect(update({ taxId: '7' })).rejects.toThrow(printingMessages.taxIdWrong.en)
  expect(await update({ vatNumber: '' })).toMatchObject({ vatNumber: '' })

  // from before it was checked
  db.execute(`UPDATE "CompanyProfile" SET "vatNumber" = '31012'`)
  // The wrong number is sent back unchanged and let through, so the shop can still change its
  // phone.
  expect(await update({ vatNumber: '31012', phone: '2' })).toMatchObject({ phone: '2' })
  expect(await preview()).toContain('31012')
  await expect(update({ vatNumber: '310123' })).rejects.toThrow(formMessages.vatNumber.en)
})

test('a shop that charges VAT lacks a VAT number until a valid one is on its invoices', async () => {
  const shop = await openTestShop()
  const { request, db } = shop
  const lacks = () => request('printing:lacks-vat-number')
  const setVatNumber = (number: string) => db.execute(`UPDATE "CompanyProfile" SET "vatNumber" = '${number}'`)
  // Before any product is added, the shop counts as one that charges VAT.
  expect(await lacks()).toBe(true)
  setVatNumber('31012')
  expect(await lacks()).toBe(true)
  setVatNumber(VAT_NUMBER)
  expect(await lacks()).toBe(false)

  setVatNumber('')
  // With just a product of category Z the shop charges no VAT, so the empty number is no lack; the
  // default product below changes that.
  await createProduct(shop, { taxCategory: 'Z', taxExemptionCode: 'VATEX-SA-35' })
  expect(await lacks()).toBe(false)
  await createProduct(shop)
  expect(await lacks()).toBe(true)
})

test('a settings update changes only what it names', async () => {
  const { request, audit } = await openTestCounter()
  const update = (fields: object) => request('printing:update-settings', fields)
  await update({ thermalPrinterName: 'Roll', a4PrinterName: 'Office', copies: 3 })
  const expected = { ...DEFAULT_SETTINGS, a4PrinterName: 'Office', copies: 3 }
  // Null is a value of its own and clears this printer, while the A4 printer and the copies stay.
  expect(await update({ thermalPrinterName: null })).toEqual(expected)
  expect(await update({})).toEqual(expected)
  // Index 1 is the second update. The record holds four of the settings, without copies and paper
  // width.
  expect(audit()[1]).toEqual([
    'printing.settings.update',
    'PrintSettings',
    'default',
    {
      defaultFormat: 'thermal',
      thermalPrinterName: null,
      a4PrinterName: 'Office',
      autoPrintOnComplete: false,
    },
  ])
})

test('a change whose audit record fails is not kept', async () => {
  const { request, db } = await openTestShop()
  const before = await request('printing:get-config')
  // Makes each insert into the audit table fail. The change itself is written before that, so only
  // a rollback can bring the old state back.
  db.execute(`CREATE TRIGGER "full" BEFORE INSERT ON "AuditLog" BEGIN SELECT RAISE(ABORT, 'full'); END`)
  await expect(request('printing:update-company', { name: 'Rose' })).rejects.toThrow()
  await expect(request('printing:update-settings', { copies: 2 })).rejects.toThrow()
  expect(await request('printing:get-config')).toEqual(before)
})

test('a cashier reads the configuration and may not change it', async () => {
  const { request } = await openTestShop({ staff: { sami: 'cashier' } })
  await request('printing:get-config')
  expect(await request('printing:lacks-vat-number')).toBe(true)
  for (const channel of ['printing:update-company', 'printing:update-settings'] as const)
    await expect(request(channel, { name: 'Rose' })).rejects.toMatchObject({ code: 'AUTH_FORBIDDEN' })
})

test('a company from before it had times keeps every field', () => {
  const [migrations, older] = [join(import.meta.dirname, '../../../database/migrations'), temporaryFolder()]
  // This migration alone gives the table its older form; the full set is applied later to the same
  // file.
  const shared = '20261001110000_shared_rows'
  cpSync(join(migrations, shared), join(older, shared), { recursive: true })
  const file = join(temporaryFolder(), 'shop.db')
  applyBundledMigrations(file, older)
  using connection = new DatabaseSync(file)
  const columns = connection
    .prepare(`SELECT "name" FROM pragma_table_info('CompanyProfile') WHERE "pk" = 0`)
    .all()
  // Each column gets its own name as its value, so a value that lands in another column during the
  // migration is noticed.
  const names = columns.map(({ name }) => String(name))
  connection.prepare(`INSERT INTO "CompanyProfile" VALUES (1, ${names.map(() => '?')})`).run(...names)

  applyBundledMigrations(file, migrations)
  const { createdAt, updatedAt, ...kept } = connection.prepare('SELECT * FROM "CompanyProfile"').get() ?? {}
  expect(kept).toEqual({ seq: 1, ...Object.fromEntries(names.map(name => [name, name])) })
  // toISOString gives back the same text only if the stored time already has that form, and both
  // times must be equal.
  expect([createdAt, updatedAt]).toEqual(Array(2).fill(new Date(String(createdAt)).toISOString()))
})

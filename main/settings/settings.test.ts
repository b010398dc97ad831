/*
 * Checks the settings through requests to a test shop: the defaults, changes to branch, VAT and
 * prefixes, the e-invoicing record and the permissions. Where a request can't bring about a state,
 * such as missing rows, an advanced counter or a failing update, the test writes to the database
 * directly. Several tests also look at the latest audit entry, to see that it matches what was
 * stored.
 */
import { eq } from 'drizzle-orm'
import { expect, test } from 'vitest'
import { products } from '#main/catalog/tables.ts'
import { zatcaConfigurations } from '#main/einvoicing/tables.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { branchProfiles, invoiceSequences, systemSettings } from './tables.ts'
import { uniformVatBps } from './uniform-vat.ts'

type Shop = Awaited<ReturnType<typeof openTestShop>>

/**
 * Asks for a page of one entry and relies on the list starting with the newest.
 */
const lastChange = async ({ request }: Shop) => {
  const { items } = await request('audit:list', { category: 'settings', pageSize: 1 })
  return items[0]
}

test('a new shop has its records, and starting again leaves them alone', async () => {
  const shop = await openTestShop()
  const branch = {
    name: 'Main Branch',
    code: 'MAIN',
    address: null,
    phone: null,
    email: null,
    configured: true,
    templateLayout: 'cafe',
    returnPolicy: null,
    serviceChargePolicy: 'before_tax',
  }
  const system = {
    currencyCode: 'SAR',
    currencySymbol: 'SAR',
    defaultTaxRateBps: 1500,
    defaultTaxRate: 15,
    barcodePrefix: '',
    barcodeScanMode: 'keyboard',
    expiryWarningDays: 30,
  }
  const invoice = { salePrefix: 'INV', saleNextNumber: 1, purchasePrefix: 'PUR', purchaseNextNumber: 1 }
  const zatca = { environment: 'not_configured', invoiceTypes: '0100', country: 'SA', createdAt: '' }
  const summary = await shop.request('settings:get')
  // The branch, system and invoice parts must match exactly; of the e-invoicing part only the
  // named fields are compared.
  expect(summary).toEqual({ branch, system, invoice, zatca: expect.objectContaining(zatca) })

  await shop.request('settings:update-branch', { name: 'Olaya', code: 'R1' })
  // Seeding again must not bring back 'Main Branch' and 'MAIN' over the values just saved.
  shop.settings.seed.seedDefaults()
  expect(await shop.request('settings:get-branch')).toEqual({ ...branch, name: 'Olaya', code: 'R1' })

  // Without their rows, the system settings read the same as the seeded ones, because the fallback
  // has equal values. Only the branch shows that it is unconfigured.
  shop.db.transaction(tx => {
    tx.delete(branchProfiles).run()
    tx.delete(systemSettings).run()
  })
  expect(await shop.request('settings:get')).toEqual({
    ...summary,
    branch: { ...branch, name: 'Unconfigured', code: '—', configured: false },
  })
})

test('a branch keeps its policies when a change leaves them out, but not its contacts', async () => {
  const shop = await openTestShop()
  const contacts = { address: 'King Fahd Road', phone: '+966 11 000', email: 'shop@example.sa' }
  const policies = { templateLayout: 'retail', returnPolicy: 'Seven days', serviceChargePolicy: 'after_tax' }
  // Padded and partly in lower case on purpose: ' ry-1 ' has to be stored as 'RY-1'.
  const named = { name: ' Olaya ', code: ' ry-1 ' }
  const stored = { name: 'Olaya', code: 'RY-1', configured: true, ...policies }

  const update = (input: object) => shop.request('settings:update-branch', { ...named, ...input })
  expect(await update({ ...contacts, ...policies })).toEqual({ ...stored, ...contacts })
  expect(await lastChange(shop)).toMatchObject({
    action: 'settings.branch.update',
    entity: 'BranchProfile',
    entityId: 'default',
    newValue: { name: 'Olaya', code: 'RY-1' },
  })
  const noContacts = { address: null, phone: null, email: null }
  // Address and phone aren't sent at all and are cleared nevertheless, while the three policies,
  // not sent either, stay as they were.
  expect(await update({ email: '' })).toEqual({ ...stored, ...noContacts })
  // A policy of blanks clears the stored one, unlike a policy that is left out.
  expect(await update({ returnPolicy: ' ' })).toMatchObject({ returnPolicy: null })
  // The dash is the code of an unconfigured branch, so saving it makes the branch count as
  // unconfigured even though it has a name.
  expect(await update({ code: '—' })).toMatchObject({ code: '—', configured: false })
})

test('a new VAT rate reaches every product in one transaction', async () => {
  const shop = await openTestShop()
  const { db, request } = shop
  // An ordinary product, an inactive one in another tax category and a supply: the new rate has to
  // reach all three.
  await createProduct(shop)
  await createProduct(shop, { taxCategory: 'Z', isActive: false })
  await createProduct(shop, { sku: 'supply', itemKind: 'supply' })
  // Distinct rates, so a single row in the answer means that no product was left behind.
  const rates = () => db.selectDistinct({ rate: products.taxRateBps }).from(products).all()
  const currency = { currencyCode: 'SAR', currencySymbol: 'ر.س' }

  // 15.005 percent is 1500.5 basis points, which is rounded up to 1501 and therefore shown as
  // 15.01.
  const first = { ...currency, defaultTaxRate: 15.005, barcodePrefix: '20', expiryWarningDays: 0 }
  const stored = { ...first, defaultTaxRate: 15.01, defaultTaxRateBps: 1501, barcodeScanMode: 'keyboard' }
  expect(await request('settings:update-system', first)).toEqual(stored)
  expect(rates()).toEqual([{ rate: 1501 }])

  // The barcode prefix and the warning days are left out of this change and must keep their
  // values; the zero days show that 0 is a stored value and not taken for a missing one.
  const none = { ...stored, defaultTaxRate: 0, defaultTaxRateBps: 0 }
  expect(await request('settings:update-system', { ...currency, defaultTaxRate: 0 })).toEqual(none)
  // Although every product now has the rate 0, uniformVatBps is expected to answer 1500.
  expect([rates(), uniformVatBps(db)]).toEqual([[{ rate: 0 }], 1500])
  const change = await lastChange(shop)
  expect(change).toMatchObject({
    action: 'settings.system.update',
    newValue: {
      currencyCode: 'SAR',
      defaultTaxRateBps: 0,
      barcodeScanMode: 'keyboard',
      expiryWarningDays: 0,
    },
  })

  // Makes the update fail at the supply, after the other settings were valid, to show what a
  // failure halfway leaves behind.
  db.execute(`CREATE TRIGGER "broken" BEFORE UPDATE ON "Product" WHEN "old"."sku" = 'supply'
    BEGIN SELECT RAISE(ABORT, 'broken'); END`)
  await expect(request('settings:update-system', { ...currency, defaultTaxRate: 5 })).rejects.toThrow()
  // The settings, the rates of all products and the latest audit entry are as before, so the
  // failed change was rolled back as a whole.
  expect((await request('settings:get')).system).toEqual(none)
  expect([rates(), await lastChange(shop)]).toEqual([[{ rate: 0 }], change])
})

test('a new prefix leaves the counters alone', async () => {
  const shop = await openTestShop()
  const update = (salePrefix: string) =>
    shop.request('settings:update-invoice', { salePrefix, purchasePrefix: 'p' })
  // The prefix is trimmed and put in upper case, but its own hyphen stays, although one more is
  // added when a number is formatted.
  expect(await update(' ry- ')).toMatchObject({ salePrefix: 'RY-', saleNextNumber: 1 })
  // Moves the counter off its first value; at 1, a reset by the next change of prefix would go
  // unnoticed.
  shop.db.transaction(tx => tx.update(invoiceSequences).set({ nextNumber: 42 }).run().changes)
  const numbering = { salePrefix: 'JED', saleNextNumber: 42, purchasePrefix: 'P', purchaseNextNumber: 1 }
  expect(await update('jed')).toEqual(numbering)
  expect((await shop.request('settings:get')).invoice).toEqual(numbering)
  expect(await lastChange(shop)).toMatchObject({
    action: 'settings.invoice.update',
    newValue: { salePrefix: 'JED', purchasePrefix: 'P' },
  })
})

test('the settings show the default e-invoicing record, not those of single environments', async () => {
  const { db, request } = await openTestShop()
  const record = { environment: 'sandbox', vatNumber: '3'.repeat(15), invoiceTypes: '1100', isEnabled: true }
  const shown = () => request('settings:get-zatca-configuration')
  // Stored under an id of its own for one environment, so the answer must still look as if nothing
  // were configured.
  db.transaction(
    tx =>
      tx
        .insert(zatcaConfigurations)
        .values({ ...record, id: 'default-sandbox' })
        .run().changes,
  )
  expect(await shown()).toMatchObject({ environment: 'not_configured', vatNumber: null })

  const values = { ...record, id: 'default', environment: '', organizationName: 'Tea House' }
  db.transaction(tx => tx.insert(zatcaConfigurations).values(values).run().changes)
  const { environment, country, vatNumber, ...rest } = await shown()
  expect([environment, country, vatNumber]).toEqual(['not_configured', 'SA', record.vatNumber])
  // The name is in the stored row but isn't part of what the settings show.
  expect(rest).not.toHaveProperty('organizationName')
  const stored = db.select().from(zatcaConfigurations).where(eq(zatcaConfigurations.id, 'default')).get()
  expect(rest.updatedAt).toBe(stored?.updatedAt)
})

test('every user may read the branch; other settings need a permission', async () => {
  const { request, signIn } = await openTestShop({ staff: { owner: 'administrator', sara: 'cashier' } })
  // Nobody is signed in yet, and "any user" still demands a session.
  await expect(request('settings:get-branch')).rejects.toMatchObject({ code: 'AUTH_SESSION_EXPIRED' })
  await signIn('sara')
  expect(await request('settings:get-branch')).toMatchObject({ name: 'Main Branch' })
  // The cashier who could just read the branch is refused both a read and a change that need a
  // permission.
  const forbidden = { code: 'AUTH_FORBIDDEN' }
  await expect(request('ai:get-config')).rejects.toMatchObject(forbidden)
  await expect(
    request('settings:update-invoice', { salePrefix: 'A', purchasePrefix: 'B' }),
  ).rejects.toMatchObject(forbidden)
})

import { sql } from 'drizzle-orm'
import { expect, test } from 'vitest'
import { generateQRDataURL, unwrap } from '#main/einvoice/index.ts'
import { getDiagnostics, type Tx, updateRow } from '#main/runtime/index.ts'
import { customers, sales } from '#main/sales/tables.ts'
import { startTestGateway } from '#main/testing/gateway/test-gateway.ts'
import { chainAt } from '#main/testing/test-chain.ts'
import { insertDevice } from '#main/testing/test-e-invoice.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { returnGoods, sell, writeDebitNote } from '#main/testing/test-sale.ts'
import { loadDevice } from '../devices/device-records.ts'
import { zatcaConfigurations, zatcaDevices } from '../tables.ts'
import { allRecords, attemptsOf, countTo, NO_HAND_OFF, openTill, statuses } from './test-till.ts'

test('sales and their notes join one chain, and each receipt carries the signed or the cleared QR code', async () => {
  await using gateway = await startTestGateway()
  const till = await openTill(gateway)
  const apple = await createProduct(till, { name: 'Apple', sellingPrice: 3, initialStock: 1 })
  const simplified = await sell(till, [{ productId: till.tea }, { productId: apple }])
  const standard = await till.sellTea('standard')
  expect(statuses(till.db)[1], 'a standard sale is answered once it is cleared').toBe('accepted')
  const returned = await returnGoods(till, simplified, { [till.tea]: 1 })
  const debited = await writeDebitNote(till, standard, { [till.tea]: 5 })
  await expect.poll(() => statuses(till.db)).toEqual(Array(4).fill('accepted'))

  expect(chainAt(gateway)).toEqual([1, 2, 3, 4])
  const records = allRecords(till.db)
  expect(records).toMatchObject([
    { saleId: simplified.id, invoiceType: '388', invoiceSubtype: '0200000', pih: '', clearedXmlBase64: null },
    { saleId: standard.id, invoiceType: '388', invoiceSubtype: '0100000', pih: records[0]?.xmlHash },
    { saleId: returned.id, invoiceType: '381', invoiceSubtype: '0200000', issuedAt: returned.completedAt },
    { saleId: debited.id, invoiceType: '383', invoiceSubtype: '0100000', icv: 4 },
  ])
  const sent = gateway.invoices('production').toSorted((one, other) => one.counter - other.counter)
  expect(sent[0]?.xml, 'lines stay in the order of the sale').toMatch(/>Tea<.*>Apple</s)
  expect(sent[2]?.xml).toContain(`<cbc:ID>${simplified.invoiceNumber}</cbc:ID>`)
  for (const [index, { saleId, qrBase64, clearedXmlBase64 }] of records.entries()) {
    expect(qrBase64 === sent[index]?.qr).toBe(clearedXmlBase64 === null)
    if (clearedXmlBase64) expect(atob(clearedXmlBase64)).toContain(`>${qrBase64}<`)
    const { html } = await till.request('printing:preview-receipt', { saleId })
    expect(html).toContain(unwrap(generateQRDataURL(qrBase64, { width: 480, margin: 1 })))
  }
})

test('while the gateway hangs, sales are answered and signed, each once', async () => {
  await using gateway = await startTestGateway()
  const till = await openTill(gateway)
  gateway.misbehave({ kind: 'silence' }, { times: Infinity })
  const sold = await Promise.all(countTo(5).map(() => till.sellTea()))
  for (const sale of sold) void till.process(sale)
  await expect.poll(() => gateway.requests.filter(({ call }) => call.includes('reporting')).length).toBe(10)
  expect(allRecords(till.db).map(({ icv, status }) => [icv, status])).toEqual(
    countTo(5).map(icv => [icv, 'submitted']),
  )
})

test('a sale that cannot be issued gets no record, and the outcome says why', async () => {
  await using gateway = await startTestGateway()
  const till = await openTill(gateway, NO_HAND_OFF)
  const [simplified, standard] = [await till.sellTea(), await till.sellTea('standard')]
  const configure = (changes: Partial<typeof zatcaConfigurations.$inferInsert>) => () =>
    till.db.transaction(tx => updateRow(tx, zatcaConfigurations, 'default-production', changes))
  const write = (change: (tx: Tx) => unknown) => () => till.db.transaction(tx => void change(tx))
  const steps: [reason: string, sale: { id: string }, change: () => unknown][] = [
    ['standard_not_enabled', standard, configure({ invoiceTypes: '0100' })],
    ['simplified_not_enabled', simplified, configure({ invoiceTypes: '1000' })],
    ['not_onboarded', standard, () => insertDevice(till.db)],
    ['vat_not_configured', standard, configure({ vatNumber: '123' })],
    ['zatca_disabled', standard, configure({ isEnabled: false })],
    ['no_active_device', standard, write(tx => tx.update(zatcaDevices).set({ isActive: false }).run())],
    ['sale_not_completed', standard, write(tx => updateRow(tx, sales, standard.id, { status: 'cancelled' }))],
    ['sale_not_found', { id: 'none' }, () => {}],
  ]
  for (const [reason, sale, change] of steps) {
    change()
    expect(await till.process(sale)).toEqual({ handled: false, reason })
  }
  expect(allRecords(till.db)).toEqual([])
})

test('an invoice that cannot be signed is kept with its reason, for good, and takes no counter', async () => {
  await using gateway = await startTestGateway()
  const till = await openTill(gateway, NO_HAND_OFF)
  const sale = await till.sellTea('standard')
  const setBuyerVat = (vatNumber: string | null) =>
    till.db.transaction(tx => updateRow(tx, customers, till.customerId, { vatNumber }))
  setBuyerVat(null)
  expect(await till.process(sale)).toMatchObject({ status: 'failed', invoiceId: sale.id, icv: 1 })
  setBuyerVat('300000000000003')
  expect(await till.process(sale)).toMatchObject({ status: 'failed', accepted: false })
  expect(await till.process(await till.sellTea())).toMatchObject({ status: 'accepted', icv: 1 })

  const [failed, signed] = allRecords(till.db)
  expect(failed).toMatchObject({ xmlHash: 'unsigned', qrBase64: 'pending' })
  expect(attemptsOf(till.db, failed?.id)).toMatchObject([
    {
      outcome: 'failed',
      responseBody: 'Standard invoice buyer needs a VAT number or another identification',
    },
  ])
  const refusal = async (id = 'none') => till.request('zatca:resend', { id })
  expect(await refusal(failed?.id)).toEqual({ handled: false, reason: 'not_signed' })
  expect(await refusal(signed?.id)).toEqual({ handled: false, reason: 'status_accepted' })
  expect(await refusal()).toEqual({ handled: false, reason: 'not_found' })
  expect(chainAt(gateway)).toEqual([1])
})

test('when the record cannot be written the sale stands, and its counter is free for the next', async () => {
  await using gateway = await startTestGateway()
  const till = await openTill(gateway)
  await till.sellTea('standard')
  till.db.transaction(tx =>
    tx.run(
      sql`CREATE TRIGGER "full" BEFORE INSERT ON "ZatcaInvoice" BEGIN SELECT RAISE(ABORT, 'disk full'); END`,
    ),
  )
  const missed = await till.sellTea('standard')
  expect(getDiagnostics()).toContainEqual(expect.objectContaining({ scope: 'sales.e-invoice' }))
  expect(loadDevice(till.db, till.deviceId)?.currentIcv).toBe(1)
  till.db.transaction(tx => tx.run(sql`DROP TRIGGER "full"`))

  const restarted = await till.restart()
  await restarted.einvoicing.issuance.processSaleForZatca(missed.id)
  expect(chainAt(gateway)).toEqual([1, 2])
})

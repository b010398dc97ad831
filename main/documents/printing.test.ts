/*
 * Sends requests to the printing channels of a test shop whose paper host is scripted, and checks
 * three traces of each one: the reply, what reached the host or the disk, and the audit trail.
 * Each test opens a shop of its own, so no state passes between tests. Within a test, paper.script
 * is changed between requests to choose the answer of the dialog, the list of printers or a
 * failure. The order of requests matters, since the expected lists of prints and audit records
 * follow it.
 */
import { readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { HostFailure } from '#host/desktop-host.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { PDF_START } from '#main/testing/test-paper.ts'
import { requireSettingsRecord } from './configuration/records.ts'
import { createDocumentsServices } from './services.ts'
import { openTestCounter } from './test-counter.ts'

/**
 * Matches the code exactly but only a part of the message, so the words around it may change.
 */
const refusedWith = (words: string) => ({
  code: 'VALIDATION_FAILED',
  message: expect.stringContaining(words),
})
/**
 * A text with n occurrences splits into n + 1 pieces: "a-b-c" gives three pieces for "-", hence 2.
 */
const count = (text: string, part: string): number => text.split(part).length - 1

// Three copies are set so that the single copy of the test page can be told from the setting.
test('each format goes to its own printer, or to the dialog; a test page is one English copy', async () => {
  const { request, paper, sale, audit, preview } = await openTestCounter()
  // The empty A4 name means that no printer is chosen: the reply and the audit record below give
  // it as null.
  await request('printing:update-settings', {
    thermalPrinterName: 'Roll',
    a4PrinterName: '',
    thermalPaperWidthMm: 58,
    copies: 3,
  })
  // These fields are expected twice, in the reply and as the details of the audit record, so the
  // two can't drift apart.
  const onRoll = { format: 'thermal', printerName: 'Roll', copies: 3 }
  const onA4 = { format: 'a4', printerName: null, copies: 3 }
  const saleId = sale.id
  // No format is asked for here, and the receipt goes out as thermal.
  expect(await request('printing:print-receipt', { saleId, direction: 'rtl' })).toEqual({
    ok: true,
    ...onRoll,
  })
  expect(await request('printing:print-receipt', { saleId, format: 'a4' })).toEqual({ ok: true, ...onA4 })
  expect(await request('printing:test-print')).toEqual({ ok: true })

  const roll = { printerName: 'Roll', paper: { rollWidthMm: 58 } }
  // What is printed must equal the preview with the same options. The A4 job carries no printer
  // name, which leaves the choice to the dialog.
  expect(paper.printed).toEqual([
    { ...roll, copies: 3, html: await preview(saleId, { direction: 'rtl' }) },
    { paper: 'a4', copies: 3, html: await preview(saleId, { format: 'a4' }) },
    { ...roll, copies: 1, html: expect.stringMatching(/lang="en".*58mm auto.*Sample Item.*115\.00/s) },
  ])
  // The first record belongs to the change of settings above and is skipped.
  expect(audit().slice(1)).toEqual([
    ['printing.receipt.print', 'Sale', saleId, onRoll],
    ['printing.receipt.print', 'Sale', saleId, onA4],
    ['printing.test', 'PrintSettings', 'default', { format: 'thermal', printerName: 'Roll' }],
  ])
})

test('a print that fails gives its reason and no audit record', async () => {
  const { request, paper, sale, audit } = await openTestCounter()
  // The words of the host must reach the user here, while the cancellation below brings a text of
  // its own.
  paper.script.failure = new HostFailure({ code: 'printRefused', words: 'Out of paper.' })
  await expect(request('printing:print-receipt', { saleId: sale.id })).rejects.toMatchObject(
    refusedWith('Out of paper.'),
  )
  paper.script.failure = new HostFailure({ code: 'printCancelled' })
  await expect(request('printing:test-print')).rejects.toMatchObject(refusedWith('Printing was cancelled.'))
  // The trail is filtered to printing actions, so the sale that opened the counter does not show
  // in it.
  expect(audit()).toEqual([])
})

test('a printer without a display name is listed by its name', async () => {
  const { request, paper } = await openTestCounter()
  // The entry has neither a default flag nor a status, and the reply fills in false and 0.
  paper.script.printers = [{ name: 'Roll', displayName: '' }]
  expect(await request('printing:list-printers')).toEqual([
    { name: 'Roll', displayName: 'Roll', isDefault: false, status: 0 },
  ])
})

test('an invoice and a design sample are saved on A4 under safe names, and audited even when cancelled', async () => {
  const { request, paper, sale, audit, alterSale, preview } = await openTestCounter()
  const saleId = sale.id
  // The run "../ф " up to the 7 becomes a single hyphen, which follows the one that ends
  // "invoice-"; the slash before A becomes another, and the underscore stays.
  alterSale(saleId, { invoiceNumber: '../ف 7/A_1' })
  const filePath = join(paper.folder, 'invoice--7-A_1.pdf')
  expect(await request('printing:export-invoice-pdf', { saleId })).toEqual({ ok: true, filePath })
  // The test host writes the HTML after the PDF marker, so the file can be compared with a
  // preview. An export without a direction equals the right-to-left one.
  expect(readFileSync(filePath, 'utf8')).toBe(
    PDF_START + (await preview(saleId, { format: 'a4', direction: 'rtl' })),
  )
  // Outer spaces go, the two slashes become one hyphen and so does the backslash: the audit record
  // below has "..-a-b.pdf".
  await request('printing:export-preview-pdf', { html: '<p>', fileName: ' ..//a\\b.pdf ' })

  // A null path stands for a cancelled dialog; both requests after this still succeed, with no
  // path.
  paper.script.chooseFile = () => null
  await request('printing:export-invoice-pdf', { saleId, format: 'thermal' })
  expect(await request('printing:export-preview-pdf', { html: '<p>' })).toEqual({ ok: true, filePath: null })
  // Four exports were asked for but only two were rendered, so a cancelled one stops before the
  // layout.
  expect(paper.rendered.map(({ pageSize }) => pageSize)).toEqual(['a4', 'a4'])
  expect(paper.saveDialogs.at(-1)).toEqual({
    proposed: 'retail-preview-DEMO-0001.pdf',
    filter: { name: 'PDF', extension: 'pdf' },
  })
  expect(audit()).toEqual([
    ['printing.receipt.export-pdf', 'Sale', saleId, { format: 'a4', filePath }],
    ['printing.preview.export-pdf', 'InvoicePreview', 'demo', { filePath: join(paper.folder, '..-a-b.pdf') }],
    ['printing.receipt.export-pdf', 'Sale', saleId, { format: 'thermal', filePath: null }],
    ['printing.preview.export-pdf', 'InvoicePreview', 'demo', { filePath: null }],
  ])
})

test('a PDF that fails halfway leaves the older file, and one that cannot be written says why', async () => {
  const { request, paper, sale, audit } = await openTestCounter()
  // Changes the answer of the dialog first, because the request reads it while it runs.
  const saveAs = (path: string) => {
    paper.script.chooseFile = () => path
    return request('printing:export-invoice-pdf', { saleId: sale.id })
  }
  const older = join(paper.folder, 'older.pdf')
  writeFileSync(older, 'older')
  await expect(saveAs(join(paper.folder, 'gone', 'a.pdf'))).rejects.toMatchObject(
    refusedWith('folder does not exist'),
  )
  paper.script.failure = new HostFailure({ code: 'notLaidOut' })
  await expect(saveAs(older)).rejects.toMatchObject(refusedWith('could not be laid out'))
  // The folder listing also proves that no partial file was left beside the older one.
  expect([readdirSync(paper.folder), readFileSync(older, 'utf8'), audit()]).toEqual([
    ['older.pdf'],
    'older',
    [],
  ])
})

test('a bundle holds the matching invoices, newest first, with each style and the logo once', async () => {
  using clock = testClock('2027-03-01T22:00:00.000Z')
  // The empty object replaces the default options, so this shop is opened without a
  // getBusinessTrack.
  const { request, paper, sellTea, alterSale, audit } = await openTestCounter({})
  // Written into a style as it stands, this data would end the CSS string and the style element
  // early.
  await request('printing:update-company', {
    name: 'Rose',
    logoMimeType: 'image/png',
    logoData: 'LOGO")}</style>',
  })
  // The second between two sales gives each its own time, without which "newest first" would not
  // be a definite order.
  for (const templateLayout of ['retail', 'cafe'] as const) {
    await clock.advance(1000)
    alterSale((await sellTea()).id, { templateLayout })
  }
  // The page size belongs to the list on screen and is no limit here: all three matching invoices
  // are in the file.
  const { filePath } = await request('printing:export-invoices-pdf', { pageSize: 1 })
  expect(filePath).toBe(join(paper.folder, 'invoices-2027-03-01.pdf'))
  const [{ html = '', pageSize = '' } = {}] = paper.rendered
  // The lazy match stops at the first invoice number after each section opens, which pairs a copy
  // with its layout. Layouts are numbered as they are met: the newest invoice takes 0, the second
  // takes 1, and the oldest shares 0.
  const copies = [...html.matchAll(/<section class="invoice-copy invoice-layout-(\d)">.*?(INV-\d+)/gs)]
  expect(copies.map(([, layout, number]) => `${layout} ${number}`)).toEqual([
    '0 INV-000003',
    '1 INV-000002',
    '0 INV-000001',
  ])
  const parts = ['@page', '@page invoice-layout-', '@scope', 'body {', 'LOGO', '</style>']
  expect(parts.map(part => count(html, part))).toEqual([2, 2, 2, 1, 1, 3])
  expect([pageSize, readdirSync(paper.host.temporaryFolder)]).toEqual(['css', []])
  expect(audit().at(-1)).toEqual(['printing.invoices.export-pdf', 'Sale', null, { count: 3 }])
})

test('a bundle with a refused invoice names it and leaves nothing; a cancelled one builds nothing', async () => {
  const { request, paper, sale, sellTea, alterSale, audit } = await openTestCounter()
  await sellTea()
  alterSale(sale.id, { invoiceKind: 'standard' })
  // One refused invoice is enough to stop the bundle, although the other could be printed.
  await expect(request('printing:export-invoices-pdf', {})).rejects.toMatchObject(refusedWith('INV-000001'))
  paper.script.chooseFile = () => null
  // The refused invoice still matches, yet this request succeeds: the dialog comes before the
  // building. Unlike a single export, a cancelled bundle is not audited.
  expect(await request('printing:export-invoices-pdf', {})).toEqual({ ok: true, filePath: null })
  expect([readdirSync(paper.folder), readdirSync(paper.host.temporaryFolder), audit()]).toEqual([[], [], []])
})

test('a filter that matches nothing, or more than a PDF can hold, is refused before the dialog', async () => {
  const { request, paper, db } = await openTestCounter()
  await expect(request('printing:export-invoices-pdf', { search: 'nobody' })).rejects.toMatchObject({
    code: 'AUTH_NOT_FOUND',
    message: 'لا توجد فواتير مطابقة للفلاتر.',
  })
  const columns = `"status", "saleType", "cashierUserId", "subtotalCents", "discountCents", "taxCents", "totalCents",
    "completedAt", "createdAt", "updatedAt"`
  // The recursion counts from 1 to 1000 and is joined to the only sale, which gives 1,000 copies;
  // with the sale itself 1,001 match, one above the limit.
  db.execute(`
    WITH RECURSIVE "copy"("n") AS (SELECT 1 UNION ALL SELECT "n" + 1 FROM "copy" WHERE "n" < 1000)
    INSERT INTO "Sale" ("id", ${columns}) SELECT 'copy-' || "n", ${columns} FROM "Sale", "copy"`)
  await expect(request('printing:export-invoices-pdf', {})).rejects.toMatchObject(
    refusedWith('at most 1,000 invoices, and 1,001 match'),
  )
  expect(paper.saveDialogs).toEqual([])
})

test.each(['sales.read', 'printing.print'])('a bundle needs %s', async permission => {
  const { request, db } = await openTestCounter()
  // Takes the permission from every role, while the other one stays, so each of the two is shown
  // to be required by itself.
  db.execute(
    `DELETE FROM "RolePermission" WHERE "permissionId" = (SELECT "id" FROM "Permission" WHERE "key" = '${permission}')`,
  )
  await expect(request('printing:export-invoices-pdf', {})).rejects.toMatchObject({ code: 'AUTH_FORBIDDEN' })
})

test('a hosted shop, which has no printers and no dialogs, previews and refuses the rest', async () => {
  const { db, sale, preview } = await openTestCounter()
  // The services get no host at all, only the track, and work on the same database as the counter,
  // so the previews can be compared.
  const { printing, runner } = createDocumentsServices(db, { getBusinessTrack: () => 'retail' })
  expect((await printing.previewReceipt({ saleId: sale.id })).html).toBe(await preview())
  // Listing gives an empty list instead of a refusal, unlike printing and saving.
  expect(await runner.listSystemPrinters()).toEqual([])
  const desktopOnly = refusedWith('only in the desktop application')
  await expect(runner.printHtmlDocument('<p>', 'a4', requireSettingsRecord(db))).rejects.toMatchObject(
    desktopOnly,
  )
  await expect(runner.exportHtmlToPdf('<p>', 'a.pdf')).rejects.toMatchObject(desktopOnly)
})

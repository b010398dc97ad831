import { hash } from 'node:crypto'
import { mkdirSync, readdirSync, readFileSync, rmSync, statSync } from 'node:fs'
import { basename, join, sep } from 'node:path'
import { setImmediate } from 'node:timers/promises'
import { eq } from 'drizzle-orm'
import { expect, test } from 'vitest'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { minute, openShopOfRecords } from '../monitor/test-records.ts'
import { zatcaAuditLogs, zatcaInvoices } from '../tables.ts'
import { csvRow, freeText } from './csv.ts'
import { baseName } from './names.ts'

type Shop = Awaited<ReturnType<typeof openShopOfRecords>>

const base64 = (text: string) => Buffer.from(text).toString('base64')
const TABLES = ['index.csv', 'responses.csv', 'audit.csv']

const filesIn = (folder: string): string[] =>
  readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .filter(name => statSync(join(folder, name)).isFile())
    .map(name => name.replaceAll(sep, '/'))
    .sort()

/** Also checks that the manifest has the right digest of every file in the folder. */
async function exportArchive(shop: Shop, range?: object) {
  const result = await shop.request('zatca:export-archive', range)
  if (!result.saved) throw new Error('Nothing was saved')
  const read = (name: string) => readFileSync(join(result.folder, name), 'utf8')
  const manifest = JSON.parse(read('manifest.json'))
  const files = filesIn(result.folder).filter(name => name !== 'manifest.json')
  expect(manifest.sha256).toEqual(Object.fromEntries(files.map(name => [name, hash('sha256', read(name))])))
  expect(result.files).toBe(files.length + 1)
  const column = (table: string, index: number) =>
    read(table)
      .split('\r\n')
      .slice(1, -1)
      .map(line => line.split(',')[index])
  return { result, read, manifest, column }
}

test('holds every document as it is stored, three tables and a manifest', async () => {
  using _clock = testClock('2027-03-02T21:30:15.000Z')
  const shop = await openShopOfRecords()
  const company = { name: 'Wadi', legalName: 'شركة الوادي', vatNumber: '300000000000003' }
  await shop.request('printing:update-company', company)
  const signed = '<Invoice>\r\n  شاي </Invoice>'
  const standard = {
    invoiceSubtype: '0100000',
    xmlBase64: base64(signed),
    clearedXmlBase64: base64('<Cleared/>'),
  }
  const invoice = shop.addRecord('INV/2027/1', { ...standard, uuid: 'u1' })
  const sale = { kind: 'return', originalSaleId: invoice.saleId, returnReason: '=1+1, "تالف"' } as const
  const note = shop.addRecord('CN-1', { sale, uuid: 'u2', invoiceType: '381', pih: '+GFzaA==' })
  const unsigned = { xmlHash: 'unsigned', xmlBase64: base64('{"id":1}'), status: 'failed' } as const
  const failed = shop.addRecord(null, { ...unsigned, uuid: 'u3', saleId: 's3' })
  shop.addAnswer(invoice, { ok: 1 }, { attemptNumber: 2, responseStatus: '200', submittedAt: minute(30) })
  shop.addAnswer(invoice, 'Down', { outcome: 'failed', responseStatus: '0', submittedAt: minute(1) })
  shop.addAnswer(failed, 'No\nbuyer', { outcome: 'failed', submittedAt: minute(3) })
  const entry = { entity: 'Note', entityId: 'n', action: 'seen', at: minute(4), detail: '{}' }
  shop.db.transaction(tx =>
    tx
      .insert(zatcaAuditLogs)
      .values([entry, { ...entry, saleId: note.saleId }])
      .run(),
  )

  const { result, read, manifest } = await exportArchive(shop)

  const folder = join(shop.paper.folder, 'KOLVENPOS-ZATCA-archive-start_2027-03-02-2027-03-02T2130')
  expect(result).toEqual({ saved: true, folder, invoices: 3, signed: 2, cleared: 1, failed: 1, files: 8 })
  const documents = [
    'xml/INV_2027_1__u1.signed.xml',
    'xml/INV_2027_1__u1.cleared.xml',
    'xml/CN-1__u2.signed.xml',
    'failed/s3__u3.json',
  ]
  expect(documents.map(read)).toEqual([signed, '<Cleared/>', '', '{"id":1}'])
  expect(read('index.csv').split('\r\n')).toEqual([
    '\uFEFFinvoice_number,kind,zatca_type,zatca_subtype,original_invoice,reason,uuid,icv,pih,xml_hash,zatca_status,issued_at,total_sar,vat_sar,responses,last_outcome,signed_xml,cleared_xml',
    `INV/2027/1,sale,388,0100000,,,u1,1,,aGFzaA==,accepted,${minute(1)},11.50,1.50,2,accepted,${documents[0]},${documents[1]}`,
    `CN-1,return,381,0200000,INV/2027/1,"'=1+1, ""تالف""",u2,2,+GFzaA==,aGFzaA==,accepted,${minute(2)},11.50,1.50,0,,${documents[2]},`,
    `,sale,388,0200000,,,u3,3,,unsigned,failed,${minute(3)},11.50,1.50,1,failed,,`,
    '',
  ])
  expect(read('responses.csv').split('\r\n')).toEqual([
    '\uFEFFinvoice_number,uuid,attempt,submitted_at,outcome,http_status,response',
    `INV/2027/1,u1,1,${minute(1)},failed,0,Down`,
    `,u3,1,${minute(3)},failed,,"No\nbuyer"`,
    `INV/2027/1,u1,2,${minute(30)},accepted,200,"{""ok"":1}"`,
    '',
  ])
  expect(read('audit.csv')).toBe(
    `\uFEFFid,at,entity,entity_id,sale_id,action,detail\r\n2,${minute(4)},Note,n,${note.saleId},seen,{}\r\n`,
  )
  const expected = {
    product: 'KOLVENPOS',
    generatedAt: '2027-03-02T21:30:15.000Z',
    seller: { name: company.legalName, vatNumber: company.vatNumber },
    range: { from: null, to: null },
    counts: { invoices: 3, signed: 2, cleared: 1, failed: 1, responses: 3, auditRows: 1 },
    retention: manifest.retention,
    sha256: Object.fromEntries([...documents, ...TABLES].map(name => [name, manifest.sha256[name]])),
  }
  expect(read('manifest.json')).toBe(JSON.stringify(expected, null, 2))
})

test('a range is of Saudi days, and takes the answers of its own invoices whenever they came', async () => {
  const shop = await openShopOfRecords()
  const times = ['02-28T20:59:59.999', '02-28T21:00:00.000', '03-01T20:59:59.999', '03-01T21:00:00.000']
  for (const [index, time] of times.entries()) {
    const record = shop.addRecord('ABCD'.charAt(index), { issuedAt: `2027-${time}Z` })
    shop.addAnswer(record, 'ok', { submittedAt: minute([5, 9000, 1, 6][index] ?? 0) })
  }
  const day = await exportArchive(shop, { from: '2027-03-01', to: '2027-03-01' })
  expect(basename(day.result.folder)).toContain('archive-2027-03-01_2027-03-01-')
  expect([day.column('index.csv', 0), day.column('responses.csv', 0)]).toEqual([
    ['B', 'C'],
    ['C', 'B'],
  ])
  expect((await exportArchive(shop, { from: '2027-03-02', to: null })).column('index.csv', 0)).toEqual(['D'])

  const none = await exportArchive(shop, { to: '2026-12-31' })
  expect(readdirSync(none.result.folder).sort()).toEqual([...TABLES, 'manifest.json', 'xml'].sort())
  expect(TABLES.map(table => none.column(table, 0))).toEqual([[], [], []])
  for (const from of ['2027-3-1', '2027-02-31', '../2027-03-01'])
    await expect(exportArchive(shop, { from })).rejects.toMatchObject({ code: 'VALIDATION_FAILED' })
})

/** Resolves when the export has written its first document. */
async function begun(shop: Shop): Promise<void> {
  const hasDocument = () =>
    readdirSync(shop.paper.folder, { recursive: true }).some(name => name.includes('.xml'))
  while (!hasDocument()) await setImmediate()
}

test('a long archive misses nothing between its pages, and shows the shop as it was at its start', async () => {
  const shop = await openShopOfRecords()
  const numbers = Array.from({ length: 600 }, (_, index) => `INV-${index}`)
  // one moment and one counter, so that every page ends among equals
  for (const number of numbers)
    shop.addAnswer(shop.addRecord(number, { issuedAt: minute(0), icv: 1 }), 'ok', { submittedAt: minute(1) })
  const waiting = shop.addRecord('WAITING', { status: 'submitted' })

  const exported = exportArchive(shop)
  await begun(shop)
  shop.addAnswer(shop.addRecord('LATER'), 'ok', { submittedAt: minute(1) })
  shop.addAnswer(waiting, 'ok', { submittedAt: minute(1) })
  const cleared = { status: 'accepted', clearedXmlBase64: base64('<Cleared/>') } as const
  shop.db.transaction(tx =>
    tx.update(zatcaInvoices).set(cleared).where(eq(zatcaInvoices.id, waiting.id)).run(),
  )

  const { result, column } = await exported
  expect(column('index.csv', 0)).toEqual([...numbers, 'WAITING'])
  expect(column('responses.csv', 0)).toEqual(numbers)
  expect([column('index.csv', 10).at(-1), result.cleared]).toEqual(['submitted', 0])
})

test('two exports of one minute share a folder; when the later one fails, no manifest vouches for it', async () => {
  using _clock = testClock()
  const shop = await openShopOfRecords()
  for (let number = 1; number <= 3; number++) shop.addRecord(`INV-${number}`, { uuid: 'u' })
  const [first, { result }] = await Promise.all([shop.request('zatca:export-archive'), exportArchive(shop)])
  expect(first).toEqual(result)

  const blocked = join(result.folder, 'xml', 'INV-2__u.signed.xml')
  rmSync(blocked)
  mkdirSync(blocked)
  const refused = { code: 'VALIDATION_FAILED', message: expect.stringContaining(blocked) }
  await expect(exportArchive(shop)).rejects.toMatchObject(refused)
  expect(readdirSync(result.folder).sort()).toEqual([...TABLES, 'xml'].sort())
})

test('the quit stops an export, which leaves documents but no manifest', async () => {
  const shop = await openShopOfRecords()
  for (let number = 1; number <= 300; number++) shop.addRecord(`INV-${number}`)
  const stopped = expect(exportArchive(shop)).rejects.toThrow('The archive was stopped')
  await begun(shop)
  await shop.jobs.stop()
  expect(filesIn(shop.paper.folder).filter(name => !name.endsWith('.xml'))).toEqual([])
  await stopped
  await expect(exportArchive(shop)).rejects.toThrow('The archive was stopped')
})

test('the user chooses the folder, unless a test folder is set; cancelling writes nothing', async () => {
  const shop = await openShopOfRecords({ findDocumentsFolder: async () => '/documents' })
  const asked: unknown[] = []
  shop.paper.script.chooseFolder = request => {
    asked.push(request)
    return null
  }
  expect(await shop.request('zatca:export-archive')).toEqual({ saved: false })
  expect(asked).toEqual([{ title: 'Archive folder', proposed: '/documents' }])
  expect(readdirSync(shop.paper.folder)).toEqual([])

  const exportTestFolder = temporaryFolder()
  await exportArchive(await openShopOfRecords({ exportTestFolder }))
  expect(readdirSync(exportTestFolder)).toHaveLength(1)
})

const UUID = '3cf5ee18-ee25-44ea-a444-2c37ba7f28be'

test.each([
  ['../..\\فاتورة 7', `.._.._7__${UUID}`],
  ['N'.repeat(200), `${'N'.repeat(82)}__${UUID}`],
])('a file name stays in its folder and keeps its UUID: %#', (number, name) =>
  expect(baseName(number, UUID)).toBe(name),
)

test.each([
  ['+ab/c=', "'+ab/c="],
  ['-2+3', "'-2+3"],
  ['@SUM(A1)', "'@SUM(A1)"],
  ['\t=1', "'\t=1"],
  ['\r=1', `"'\r=1"`],
  ['1-2=3', '1-2=3'],
])('no free text runs as a formula: %j', (cell, written) =>
  expect(csvRow({ only: () => freeText(cell) }, {})).toBe(`${written}\r\n`),
)

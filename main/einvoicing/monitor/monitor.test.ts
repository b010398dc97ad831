/*
 * Checks the monitor's list, search, counts and detail against records written straight into the
 * database, and once against a sale that really went through the test gateway. Most tests open
 * their own shop, add records and answers with chosen times, and then ask through the same
 * requests that a client would use. Paging in steps and the decoding of stored answers are tested
 * by direct calls, because a request can't choose the step or the stored text.
 */
import { eq } from 'drizzle-orm'
import { expect, test } from 'vitest'
import { ZATCA_MONITOR_FILTERS } from '#contract/zatca-monitor.ts'
import { startTestGateway } from '#main/testing/gateway/test-gateway.ts'
import { NO_HAND_OFF, openTill } from '../issuance/test-till.ts'
import { zatcaInvoices } from '../tables.ts'
import { decodeResponse } from './decode-response.ts'
import { findByFilter } from './find-records.ts'
import { minute, openShopOfRecords } from './test-records.ts'

const WARNED = { httpStatus: 202, warnings: [{ code: 'BR-KSA-37', message: 'Building number' }] }

/**
 * Five records cover the filters between them. Several have an early answer that differs from the
 * last one, so a row that read the wrong attempt would show it.
 */
async function openShopOfEveryOutcome() {
  const shop = await openShopOfRecords()
  const { addRecord, addAnswer } = shop
  const plain = addRecord('INV-1')
  addAnswer(plain, { ...WARNED, httpStatus: 500 }, { outcome: 'failed', submittedAt: minute(1) })
  addAnswer(plain, { error: 'Already there', warnings: [] }, { attemptNumber: 2, submittedAt: minute(9) })
  // as in life: the answer is stored while the record still waits
  const warned = addRecord('INV-2', { status: 'submitted' })
  addAnswer(warned, WARNED, { submittedAt: minute(2) })
  shop.db.transaction(tx =>
    tx.update(zatcaInvoices).set({ status: 'accepted' }).where(eq(zatcaInvoices.id, warned.id)).run(),
  )
  addRecord('INV-3', { status: 'submitted' })
  const rejected = addRecord('CN_1', { status: 'rejected', sale: { kind: 'return' } })
  addAnswer(rejected, WARNED, { submittedAt: minute(4) })
  const refusal = { error: 'Refused', errors: ['One', 'Two'] }
  addAnswer(rejected, refusal, { attemptNumber: 2, outcome: 'rejected', submittedAt: minute(5) })
  const failed = addRecord('INV-4', { status: 'failed' })
  // This body is plain text and not JSON, as when signing failed, and is read as one error.
  addAnswer(failed, 'No buyer', { outcome: 'failed', submittedAt: minute(6) })
  return shop
}

/**
 * INV-1 and CN_1 also got a warning at some time, but from a failed attempt and on a rejected
 * invoice, so INV-2 alone counts.
 */
const COUNTS = { all: 5, accepted: 2, warnings: 1, pending: 1, rejected: 1, failed: 1 }

test('a row tells of the last answer', async () => {
  const shop = await openShopOfEveryOutcome()
  const { rows } = await shop.request('zatca:monitor')
  // CN_1 has 3 errors: two in the list and the error text. INV-1 has an error text too but shows
  // 0, because it is accepted. The earlier warnings of both are gone from the row, as their last
  // answers have none.
  expect(
    rows.map(row => [row.invoiceNumber, row.attempts, row.lastAttemptAt, row.warnings, row.errors]),
  ).toEqual([
    ['INV-4', 1, minute(6), 0, 1],
    ['CN_1', 2, minute(5), 0, 3],
    ['INV-3', 0, null, 0, 0],
    ['INV-2', 1, minute(2), 1, 0],
    ['INV-1', 2, minute(9), 0, 0],
  ])
  expect(rows[1]).toMatchObject({ kind: 'return', status: 'rejected', icv: 4, totalCents: 1150 })
})

test('filter and search narrow the rows and the total, never the counts', async () => {
  const shop = await openShopOfEveryOutcome()
  // The search is trimmed and ignores case, so " inv- " finds four records, and page 2 of three
  // holds the last. The signs _ and % are looked for as they stand: as wildcards they would match
  // every number.
  const cases: [query: object, numbers: string[], total: number][] = [
    [{ filter: 'accepted' }, ['INV-2', 'INV-1'], 2],
    [{ filter: 'warnings' }, ['INV-2'], 1],
    [{ filter: 'pending' }, ['INV-3'], 1],
    [{ filter: 'rejected' }, ['CN_1'], 1],
    [{ filter: 'failed' }, ['INV-4'], 1],
    [{ page: 2, pageSize: 2 }, ['INV-3', 'INV-2'], 5],
    [{ page: 100_000 }, [], 5],
    [{ search: ' inv- ', page: 2, pageSize: 3 }, ['INV-1'], 4],
    [{ search: '1', filter: 'accepted' }, ['INV-1'], 1],
    [{ search: 'N', filter: 'warnings' }, ['INV-2'], 1],
    [{ search: '_' }, ['CN_1'], 1],
    [{ search: '%' }, [], 0],
  ]
  for (const [query, numbers, total] of cases) {
    const { rows, ...figures } = await shop.request('zatca:monitor', query)
    const found = { numbers: rows.map(row => row.invoiceNumber), ...figures }
    // The counts are the same for each query, also where the total is 0.
    expect(found, JSON.stringify(query)).toEqual({ numbers, total, counts: COUNTS })
  }
  // One character too many in the search, or one row too many on a page, is refused and not cut
  // down.
  for (const query of [{ search: 'x'.repeat(61) }, { pageSize: 101 }])
    await expect(shop.request('zatca:monitor', query)).rejects.toMatchObject({ code: 'VALIDATION_FAILED' })
})

test('a search looks at the newest 500 sales that it finds', async () => {
  const shop = await openShopOfRecords()
  // Two sales more than a search takes in: the newest 500 are INV-502 down to INV-3, so INV-3 must
  // close the last page.
  for (let number = 1; number <= 502; number++) shop.addRecord(`INV-${number}`)
  const { rows, total } = await shop.request('zatca:monitor', { search: 'INV', page: 20 })
  expect([total, rows.at(-1)?.invoiceNumber]).toEqual([500, 'INV-3'])
})

test('counted in steps, no page skips or repeats a record, also among those of one moment and counter', async () => {
  const shop = await openShopOfRecords()
  const statuses = ['accepted', 'submitted', 'accepted', 'failed'] as const
  // Three minutes and two counters make six pairs for 24 records. Four records share each pair,
  // and only seq puts them in order.
  for (let at = 0; at < 24; at++)
    shop.addRecord(`INV-${at}`, { issuedAt: minute(at % 3), icv: 2 - (at % 2), status: statuses[at % 4] })
  const stored = shop.db.select().from(zatcaInvoices).all()
  // The same order as in the monitor's query, worked out here without SQL.
  stored.sort((a, b) => b.issuedAt.localeCompare(a.issuedAt) || b.icv - a.icv || b.seq - a.seq)
  for (const filter of ZATCA_MONITOR_FILTERS) {
    const status = filter === 'pending' ? 'submitted' : filter
    // No record has the status "warnings" and none has an answer, so that filter is expected to
    // find nothing.
    const expected = stored.filter(row => filter === 'all' || row.status === status).map(row => row.seq)
    // For all 24 records, steps of 1 and 6 come out even and leave no rest, while steps of 5 leave
    // 4 to count at the end.
    for (const step of [1, 5, 6]) {
      const found = await findByFilter(shop.db, filter, step)
      // Pages of 7 start inside a step and run over its end. The page at 28 lies past the last
      // record and must be empty.
      const pages = [0, 7, 14, 21, 28].flatMap(offset => found.page({ limit: 7, offset }))
      expect([found.total, pages], `${filter} by ${step}`).toEqual([expected.length, expected])
    }
  }
})

test('the detail has every answer, oldest first, and the invoice that a note corrects', async () => {
  const shop = await openShopOfRecords()
  const original = shop.addRecord('INV-1')
  const sale = { kind: 'return', originalSaleId: original.saleId, returnReason: 'تالف' } as const
  const note = shop.addRecord('CN-1', { sale, pih: 'YmVmb3Jl', clearedXmlBase64: 'PHgvPg==' })
  // Attempt 2 is written first and has the same time as attempt 1, so the attempt number has to
  // decide their order.
  shop.addAnswer(note, { ...WARNED, zatcaStatus: 'CLEARED' }, { attemptNumber: 2, submittedAt: minute(5) })
  // The body has no HTTP status. The 0 expected below comes from the attempt's own column.
  shop.addAnswer(
    note,
    { error: 'Timed out' },
    { outcome: 'failed', responseStatus: '0', submittedAt: minute(5) },
  )

  expect(await shop.request('zatca:monitor-detail', { id: note.id })).toMatchObject({
    invoiceNumber: 'CN-1',
    uuid: note.uuid,
    pih: 'YmVmb3Jl',
    cleared: true,
    attempts: 2,
    warnings: 1,
    originalInvoiceNumber: 'INV-1',
    reason: 'تالف',
    responses: [
      { attempt: 1, at: minute(5), outcome: 'failed', httpStatus: 0, error: 'Timed out' },
      { attempt: 2, outcome: 'accepted', zatcaStatus: 'CLEARED', ...WARNED },
    ],
  })
  const plain = { cleared: false, originalInvoiceNumber: null, reason: null, responses: [] }
  expect(await shop.request('zatca:monitor-detail', { id: original.id })).toMatchObject(plain)
  expect(await shop.request('zatca:monitor-detail', { id: 'nobody' })).toBeNull()
})

test("the gateway's warning is found in the answer as a real attempt stores it", async () => {
  await using gateway = await startTestGateway()
  const till = await openTill(gateway, NO_HAND_OFF)
  // The fault is used up by the first sale. The second gets a normal answer and must stay out of
  // the warnings.
  gateway.misbehave({ kind: 'warn', warnings: WARNED.warnings })
  const warned = await till.sellTea('standard')
  await till.process(warned)
  await till.process(await till.sellTea())
  const { rows } = await till.request('zatca:monitor', { filter: 'warnings' })
  expect(rows).toMatchObject([{ saleId: warned.id }])
  const detail = await till.request('zatca:monitor-detail', { id: rows[0]?.id })
  expect(detail).toMatchObject({ cleared: true, responses: [{ ...WARNED, zatcaStatus: 'CLEARED' }] })
})

const NOTHING = {
  httpStatus: null,
  zatcaStatus: null,
  validationStatus: null,
  error: null,
  errors: [],
  warnings: [],
}

// A status given as text is dropped and not converted, and 501 characters are cut to 500. In the
// list of mixed entries, the empty ones and the null disappear, while a numeric code becomes text.
test.each<[string, object]>([
  ['', {}],
  ['[]', {}],
  ['7', {}],
  ['null', { error: 'null' }],
  ['x'.repeat(501), { error: 'x'.repeat(500) }],
  ['{"httpStatus":"400","zatcaStatus":7,"error":{},"errors":"no list"}', {}],
  [
    '{"errors":["plain",{"code":7,"Message":"capital"},{"category":"x"},{"message":""},"",null]}',
    {
      errors: [
        { code: null, message: 'plain' },
        { code: '7', message: 'capital' },
        { code: null, message: '{"category":"x"}' },
      ],
    },
  ],
])('a stored answer of any shape is read: %#', (body, decoded) =>
  expect(decodeResponse(body)).toEqual({ ...NOTHING, ...decoded }),
)

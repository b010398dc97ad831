/*
 * Runs the retry rounds, the catch-up of missed sales and the alerts against a test gateway whose
 * answers are scripted in advance. Most tests share one pattern: sell during an outage to leave
 * invoices waiting, script the next answers, ask for a round and compare its three counts. Time is
 * moved by hand, because a missed sale only becomes due at a certain age.
 */
import { sql } from 'drizzle-orm'
import { expect, test } from 'vitest'
import { getDiagnostics, isoNow, now } from '#main/runtime/index.ts'
import { startTestGateway, type TestGateway } from '#main/testing/gateway/test-gateway.ts'
import { chainAt } from '#main/testing/test-chain.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { dataOf, onboardDevice } from '#main/testing/test-onboarding.ts'
import { returnGoods } from '#main/testing/test-sale.ts'
import { allRecords, countTo, insertTicket, NO_HAND_OFF, openTill, statuses } from '../issuance/test-till.ts'

type Till = Awaited<ReturnType<typeof openTill>>

const MINUTE = 60_000
const OUTAGE = { kind: 'answer', status: 503 } as const

/**
 * Leaves `count` invoices waiting: each sale is processed at once and uses up one of the scripted
 * 503 answers.
 */
async function sellInOutage(till: Till, gateway: TestGateway, count: number): Promise<void> {
  gateway.misbehave(OUTAGE, { times: count })
  for (const _ of countTo(count)) await till.process(await till.sellTea())
}

/**
 * The order is resent, issued, still pending, as in all the expected triples below.
 */
async function round(till: Pick<Till, 'request'>): Promise<number[]> {
  const { resent, issued, stillPending } = await till.request('zatca:retry-now')
  return [resent, issued, stillPending]
}

/** A till whose rounds run only when the test asks, on a clock that stands still. */
async function openQuietTill(device = {}) {
  // Disposes in reverse order, so the clock is put back before the gateway closes.
  const resources = new AsyncDisposableStack()
  const gateway = resources.use(await startTestGateway(now))
  const startAt = isoNow()
  // its timers are set on the real clock
  const till = await openTill(gateway, { ...NO_HAND_OFF, device })
  const clock = resources.use(testClock(new Date(Date.parse(startAt) + MINUTE).toISOString()))
  return { gateway, till, clock, [Symbol.asyncDispose]: () => resources.disposeAsync() }
}

test('a round tries one invoice in an outage, and then sends 25 at a time in the order of their counters', async () => {
  await using setup = await openQuietTill()
  const { gateway, till, clock } = setup
  await sellInOutage(till, gateway, 30)
  // Sold but not processed, so it has no e-invoice yet and has to be caught up.
  await till.sellTea()
  await clock.advance(2 * MINUTE)
  gateway.misbehave(OUTAGE)
  // The first attempt meets the 503 and ends the round: one resent, no catch-up, all 30 still
  // waiting.
  expect(await round(till)).toEqual([1, 0, 30])
  // Counters 1 to 25 are resent, then the missed sale is issued as number 31. That is why 31
  // stands before 26 in the list below.
  expect(await round(till)).toEqual([25, 1, 5])
  expect(await round(till)).toEqual([5, 0, 0])
  expect(gateway.invoices('production').map(({ counter }) => counter)).toEqual([
    ...countTo(25),
    31,
    26,
    27,
    28,
    29,
    30,
  ])
})

test('invoices that are refused or never settle keep no other from being sent', async () => {
  await using setup = await openQuietTill()
  const { gateway, till } = setup
  await sellInOutage(till, gateway, 28)
  // The first invoice gets the 400 and is settled as rejected; the 24 after it get 413 and stay
  // waiting.
  gateway.misbehave({ kind: 'answer', status: 400 })
  gateway.misbehave({ kind: 'answer', status: 413 }, { times: 24 })
  expect(await round(till)).toEqual([25, 0, 27])
  gateway.misbehave({ kind: 'warn', warnings: [] }, { times: 3 })
  gateway.misbehave({ kind: 'answer', status: 413 }, { times: Infinity })
  // The last round ended at counter 25 with invoices left behind, so this one begins with 26 to
  // 28, which are accepted. Its other 22 places go to the lowest counters, which are refused
  // again, leaving 2 to 25 waiting.
  expect(await round(till)).toEqual([25, 0, 24])
  expect(statuses(till.db)).toEqual([
    'rejected',
    ...Array(24).fill('submitted'),
    ...Array(3).fill('accepted'),
  ])
})

test('the waiting invoices of an unlinked device still count, and stop nothing', async () => {
  await using setup = await openQuietTill()
  const { gateway, till } = setup
  await sellInOutage(till, gateway, 2)
  await till.request('zatca:unlink')
  // Without an active device there is no sender, yet countWaiting includes every device's
  // invoices.
  expect(await round(till)).toEqual([0, 0, 2])
  await onboardDevice(till.einvoicing.manager, gateway)
  await sellInOutage(till, gateway, 1)
  expect(await round(till)).toEqual([1, 0, 2])
})

test('missed sales are caught up from the first certificate on, once they are two minutes old', async () => {
  await using setup = await openQuietTill()
  const { gateway, till, clock } = setup
  await till.request('zatca:unlink')
  // Sold before any certificate of the new device, so it must never be issued.
  await till.sellTea()
  const deviceId = await onboardDevice(till.einvoicing.manager, gateway, { invoiceType: '0100' })
  // One more than a round's limit of 25: if these sales of a kind that isn't enabled took up
  // places, the simplified ones would not get their turn.
  for (const _ of countTo(26)) await till.sellTea('standard')
  const missed = [await till.sellTea(), await till.sellTea()]
  await clock.advance(MINUTE)
  dataOf(await till.einvoicing.manager.renewProductionCertificate(deviceId, gateway.newOtp('production')))
  missed.push(await till.sellTea())
  // The first two sales are now one millisecond short of two minutes old.
  await clock.advance(MINUTE - 1)
  expect(await round(till)).toEqual([0, 0, 0])
  await clock.advance(1)
  gateway.misbehave(OUTAGE)
  // At exactly two minutes both are due. The first is issued but meets the outage, so it stays
  // pending and the second has to wait for the next round.
  expect(await round(till)).toEqual([0, 1, 1])
  expect(await round(till)).toEqual([1, 1, 0])
  await clock.advance(MINUTE)
  expect(await round(till)).toEqual([0, 1, 0])
  expect(allRecords(till.db).map(({ saleId }) => saleId)).toEqual(missed.map(({ id }) => id))
  expect(chainAt(gateway)).toEqual([1, 2, 3])
})

test('what is due follows from the order of writing, whatever the clock said', async () => {
  await using setup = await openQuietTill()
  const { gateway, till } = setup
  await till.request('zatca:unlink')
  // Written before the device is linked but completed after it, which makes it due.
  const ticketId = insertTicket(till.db)
  {
    // Dated long after the certificate but written before it, so the date alone would wrongly make
    // it due.
    using _ahead = testClock('2040-01-01T00:00:00.000Z')
    await till.sellTea()
  }
  await onboardDevice(till.einvoicing.manager, gateway)
  const due: { id: string }[] = []
  for (const wrongTime of ['2001-01-01T00:00:00.000Z', '2041-01-01T00:00:00.000Z']) {
    using _wrong = testClock(wrongTime)
    due.push(await till.sellTea())
  }
  {
    using _behind = testClock('2001-01-02T00:00:00.000Z')
    due.push(await till.sellTea('simplified', ticketId))
  }
  // The sale dated 2041 lies in the future and therefore doesn't count as young.
  expect(await round(till)).toEqual([0, 3, 0])
  expect(allRecords(till.db).map(({ saleId }) => saleId)).toEqual(due.map(({ id }) => id))
})

test('what was sold with a test device never reaches the real gateway', async () => {
  await using setup = await openQuietTill({ environment: 'simulation' })
  const { gateway, till, clock } = setup
  await till.sellTea()
  await onboardDevice(till.einvoicing.manager, gateway)
  await clock.advance(2 * MINUTE)
  // The sale was queued for the simulation environment, so dueSales removes it once the active
  // device belongs to another one.
  expect(await round(till)).toEqual([0, 0, 0])
})

test('a round that fails says so, and its sale is not forgotten', async () => {
  await using setup = await openQuietTill()
  const { till, clock } = setup
  await till.sellTea()
  await clock.advance(2 * MINUTE)
  // Makes every insert of an e-invoice fail, so the round breaks off while issuing.
  till.db.transaction(tx =>
    tx.run(
      sql`CREATE TRIGGER "full" BEFORE INSERT ON "ZatcaInvoice" BEGIN SELECT RAISE(ABORT, 'disk full'); END`,
    ),
  )
  await expect(round(till)).rejects.toThrow()
  expect(getDiagnostics()).toContainEqual(expect.objectContaining({ scope: 'zatca-retry' }))
  till.db.transaction(tx => tx.run(sql`DROP TRIGGER "full"`))
  expect(await round(till)).toEqual([0, 1, 0])
})

test('rounds come by the clock and one at a time, and a shutdown does not wait for the gateway', async () => {
  // Set before the till opens, so that the worker's timers follow this clock, unlike in the quiet
  // till.
  using clock = testClock(isoNow())
  await using gateway = await startTestGateway(now)
  const till = await openTill(gateway, NO_HAND_OFF)
  const logged = () => getDiagnostics().flatMap(({ scope, message }) => (scope === 'zatca' ? message : []))
  await sellInOutage(till, gateway, 1)
  await clock.advance(45_000)
  await expect.poll(logged).toContain('retry round (startup): resent=1 issued=0 stillPending=0')

  await sellInOutage(till, gateway, 1)
  const requests = gateway.requests.length
  gateway.misbehave({ kind: 'silence' })
  await clock.advance(5 * MINUTE)
  await expect.poll(() => gateway.requests).toHaveLength(requests + 1)
  // One invoice is waiting, so a round that really ran could not report zero pending. The silent
  // round still holds the worker, and retryNow gives null.
  expect(await round(till)).toEqual([0, 0, 0])
  // Stopping aborts the round without an answer. The three rows expected are the two outages and
  // the one successful resend.
  await till.jobs.stop()
  // the attempt is still under way: it would have left its row
  expect(till.db.all(sql`SELECT "outcome" FROM "ZatcaSubmission"`)).toHaveLength(3)
})

test('the alerts count what needs attention, and know when the linked device must be renewed', async () => {
  await using setup = await openQuietTill()
  const { gateway, till, clock } = setup
  gateway.misbehave({ kind: 'answer', status: 400 })
  const refused = await till.sellTea()
  // The refused sale takes the 400; the second goes through and must not be counted.
  for (const sale of [refused, await till.sellTea()]) await till.process(sale)
  await clock.advance(1000)
  // The clock stands still, so this is exactly the issue time of the next invoice, the older of
  // the two left waiting.
  const oldestPendingAt = isoNow()
  await sellInOutage(till, gateway, 1)
  await clock.advance(1000)
  await sellInOutage(till, gateway, 1)
  const renewed = await till.einvoicing.manager.renewProductionCertificate(
    till.deviceId,
    gateway.newOtp('production'),
  )
  const counts = {
    pending: 2,
    oldestPendingAt,
    rejected: 1,
    failed: 0,
    keyProblem: null,
    deviceForgotten: false,
  }
  expect(await till.request('zatca:alerts')).toEqual({ ...counts, certExpiresAt: dataOf(renewed).expiresAt })
  // The rejected one still counts, since its device was a production device.
  await till.request('zatca:unlink')
  // nobody can send them any more
  expect(await till.request('zatca:alerts')).toMatchObject({ pending: 0, oldestPendingAt: null, rejected: 1 })

  const rejectedAfterReturn = async () => {
    await returnGoods(till, refused, { [till.tea]: 1 })
    return (await till.request('zatca:alerts')).rejected
  }
  // The sale leaves the count only when its credit notes reach its total. With a total of 200
  // cents and notes of 100 each, 200 > 100 keeps it and 200 > 200 does not.
  expect([await rejectedAfterReturn(), await rejectedAfterReturn()]).toEqual([1, 0])
})

test('what a test environment refused is no alert once its device is unlinked', async () => {
  await using setup = await openQuietTill({ environment: 'simulation' })
  const { gateway, till } = setup
  gateway.misbehave({ kind: 'answer', status: 400 })
  await till.process(await till.sellTea())
  const rejected = async () => (await till.request('zatca:alerts')).rejected
  expect(await rejected()).toBe(1)
  await till.request('zatca:unlink')
  expect(await rejected()).toBe(0)
})

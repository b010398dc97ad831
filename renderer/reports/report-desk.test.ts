/*
 * Tests the store behind the reports page without drawing the page. openDesk builds a desk whose
 * loader notes what was asked and leaves the answer open until the test gives it, so answers can
 * arrive in any order. The clock is faked, which makes the starting period known and lets the time
 * limit pass without waiting. The tests drive the desk through its own methods and compare its
 * state.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { reportDateRangeQuerySchema } from '#contract/reports.ts'
import { createReportDesk, isMissing, TIME_LIMIT_MS } from './report-desk.ts'

beforeEach(() => {
  // Month 4 is May, as Date counts months from 0. The 42 seconds show that the starting period
  // drops them: its fields end in 14:05.
  vi.useFakeTimers({ now: new Date(2026, 4, 31, 14, 5, 42) })
  vi.spyOn(console, 'debug').mockReturnValue()
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

/**
 * Moves the fake clock and lets waiting promise callbacks run, so pass(0) is enough to finish an
 * answered run.
 */
const pass = vi.advanceTimersByTimeAsync
const SHOWN = { isLoading: false, problem: undefined }
const FAILED = { isLoading: false, shown: undefined }

/** A desk whose reports are answered by the test, in any order. */
function openDesk({ mayRead = true } = {}) {
  const sent: string[] = []
  const answers: PromiseWithResolvers<string>[] = []
  const store = createReportDesk(async (report, query) => {
    // Throws on a query that the contract refuses, before anything is noted in sent.
    const { from, to } = reportDateRangeQuerySchema.parse(query)
    sent.push(`${report} ${from} ${to}`)
    const answer = Promise.withResolvers<string>()
    answers.push(answer)
    return answer.promise
  }, mayRead)
  const answer = (run: number) => {
    // Runs count from 0 in the order they were sent: answer(2) settles the third.
    answers[run]?.resolve(`answer ${run}`)
    return pass(0)
  }
  return { desk: store.getState, sent, answer }
}

const local = (...parts: [number, number, number, number, number, number, number]) =>
  new Date(...parts).toISOString()

test('the first run covers 30 days, with the whole minute at their end', async () => {
  const { desk, sent, answer } = openDesk()
  expect(desk()).toMatchObject({ chosen: 'daily-sales', from: '2026-05-01T14:05', to: '2026-05-31T14:05' })
  void desk().run()
  expect(desk().isLoading).toBe(true)
  await answer(0)
  expect(sent).toEqual([
    `daily-sales ${local(2026, 4, 1, 14, 5, 0, 0)} ${local(2026, 4, 31, 14, 5, 59, 999)}`,
  ])
  expect(desk()).toMatchObject({ ...SHOWN, shown: { id: 'daily-sales', content: 'answer 0' } })
})

test('each choice runs, new dates wait for the button, and only the latest run is shown', async () => {
  const { desk, sent, answer } = openDesk()
  desk().choose('profit')
  desk().choose('purchases')
  desk().choose('profit')
  desk().setPeriod({ from: '2026-05-10T00:00' })
  expect(sent).toHaveLength(3)
  // This answer is for 'profit' too, but from the first run, so a matching report id must not be
  // enough to show it.
  await answer(0)
  expect(desk()).toMatchObject({ isLoading: true, chosen: 'profit' })
  expect(desk().shown).toBeUndefined()
  await answer(2)
  await answer(1)
  expect(desk()).toMatchObject({ ...SHOWN, shown: { id: 'profit', content: 'answer 2' } })
})

test('a report that takes too long is given up, and its late answer ignored', async () => {
  const { desk, answer } = openDesk()
  void desk().run()
  // Puts a report on show first, so that the timeout below has something to clear.
  await answer(0)
  void desk().run()
  await pass(TIME_LIMIT_MS - 1)
  expect(desk().isLoading).toBe(true)
  await pass(1)
  const timedOut = {
    en: 'Report loading timed out — retry with the run button',
    ar: 'انتهت مهلة تحميل التقرير — أعد المحاولة بزر التشغيل',
  }
  expect(desk()).toMatchObject({ ...FAILED, problem: timedOut })
  await answer(1)
  expect(desk()).toMatchObject({ ...FAILED, problem: timedOut })
})

test('a period that ends before it begins is refused in both languages', async () => {
  const { desk, sent } = openDesk()
  // The period still ends on 31 May. The desk doesn't compare the two dates: the schema in the
  // loader does, and its error becomes the problem.
  desk().setPeriod({ from: '2026-06-01T00:00' })
  await desk().run()
  expect(sent).toEqual([])
  expect(desk()).toMatchObject({
    ...FAILED,
    problem: {
      en: 'From date must be before to date',
      ar: 'يجب ألا يكون تاريخ البداية بعد تاريخ النهاية.',
    },
  })
})

test.each(['', '20266-05-31T14:05'])(
  'with "%s" for a date nothing is sent, and an answer under way is dropped',
  async date => {
    const { desk, sent, answer } = openDesk()
    void desk().run()
    desk().setPeriod({ to: date })
    // Sends nothing, yet counts as the latest run, which makes answer 0 outdated.
    await desk().run()
    await answer(0)
    expect(sent).toHaveLength(1)
    expect(desk()).toMatchObject({ ...FAILED, problem: undefined, lacksDate: true })
    expect([isMissing(desk().from), isMissing(desk().to)]).toEqual([false, true])
  },
)

test('a user who may not read reports asks for none', async () => {
  const { desk, sent } = openDesk({ mayRead: false })
  await desk().run()
  desk().choose('profit')
  expect(sent).toEqual([])
  expect(desk()).toMatchObject({ isLoading: false, chosen: 'profit' })
})

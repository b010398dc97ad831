/*
 * Prints through the CUPS programs to a test server with three queues, and checks the jobs and
 * PDFs that arrive there. The server and the printing are shared by all tests and jobs pile up, so
 * each test counts from the number of jobs it found at its start.
 */
import { globSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import type { PrintJob } from '../desktop-host.ts'
import { installTestZenity } from '../dialogs/test-zenity.ts'
import { startTestCups, type TestCups } from './test-cups.ts'
import { pagesOf } from './test-pdf.ts'
import { openTestPrinting, type TestPrinting, testPage } from './test-printing.ts'

let cups: TestCups
let printing: TestPrinting
let jobsBefore = 0
beforeAll(async () => {
  cups = await startTestCups({ Office: 'Office laser', Till: 'طابعة الكاشير', Closed: '' })
  // The queue stays listed but takes no jobs, which is how a refused job differs from a missing
  // printer.
  await cups.administer('cupsreject', 'Closed')
  printing = openTestPrinting()
})
afterAll(async () => {
  await printing[Symbol.asyncDispose]()
  await cups[Symbol.asyncDispose]()
})
beforeEach(() => {
  vi.stubEnv('CUPS_SERVER', cups.environment.CUPS_SERVER)
  // With both displays empty, a job without a printer name ends as `noDisplay`; the dialog test
  // sets `DISPLAY` again for itself.
  vi.stubEnv('DISPLAY', '')
  vi.stubEnv('WAYLAND_DISPLAY', '')
  jobsBefore = cups.jobs().length
})
afterEach(() => {
  vi.unstubAllEnvs()
  // Holds after failed and cancelled jobs as well: none may leave a file behind.
  expect(globSync('print-jobs/*', { cwd: printing.userData })).toEqual([])
})

const NOTE = testPage('', 'note')
const onA4 = (printerName?: string): PrintJob => ({ printerName, copies: 1, paper: 'a4' })

/** The one job that this test has printed. */
async function printedJob() {
  // Waits for exactly one new job, whose index is then the old count: with 4 jobs before, it is
  // `jobs()[4]`.
  await expect.poll(() => cups.jobs().length).toBe(jobsBefore + 1)
  const job = cups.jobs()[jobsBefore]
  if (!job) throw new Error('Nothing was printed')
  return { ...job, pages: pagesOf(job.pdf) }
}

/**
 * The lines are hidden on screen, so a height measured without print styles would miss them. The
 * closing "end" shows whether the tail of the receipt was cut off.
 */
function receipt(lines: number, marginMm: number) {
  const line = (_: unknown, index: number) => `<div>${'حليب كامل الدسم milk '.repeat(1 + (index % 4))}</div>`
  const style = `@page { size: 80mm auto; margin: ${marginMm}mm } @media screen { div { display: none } }`
  return testPage(style, `${Array.from({ length: lines }, line).join('')}end`)
}

test('the printers are listed by their description, or else by their name', async () => {
  expect(await printing.listPrinters()).toEqual([
    { name: 'Closed', displayName: 'Closed' },
    { name: 'Office', displayName: 'Office laser' },
    { name: 'Till', displayName: 'طابعة الكاشير' },
  ])
})

test.each([
  { rollWidthMm: 80, lines: 1, marginMm: 0 },
  { rollWidthMm: 80, lines: 60, marginMm: 3 },
  { rollWidthMm: 58, lines: 60, marginMm: 0 },
])('a receipt is one page as long as its content: %o', async ({ rollWidthMm, lines, marginMm }) => {
  await printing.print(receipt(lines, marginMm), { printerName: 'Till', copies: 3, paper: { rollWidthMm } })
  const { queue, copies, options, pages } = await printedJob()
  expect({ queue, copies }).toEqual({ queue: 'Till', copies: 3 })
  expect(pages).toMatchObject([{ widthMm: rollWidthMm, text: expect.stringMatching(/end$/) }])
  expect(pages[0]?.tailMm).toBeLessThanOrEqual(marginMm + 2)
  // The paper named to `lp` must have the size of the PDF's page, or the receipt would be scaled
  // or fed at another length.
  expect(options).toContain(`media=Custom.${rollWidthMm}x${pages[0]?.heightMm}mm`)
})

test('a receipt of three metres goes onto two pages that a driver takes', async () => {
  await printing.print(receipt(450, 0), { printerName: 'Till', copies: 1, paper: { rollWidthMm: 80 } })
  const { pages } = await printedJob()
  expect(pages).toHaveLength(2)
  expect(pages[1]?.text).toMatch(/end$/)
  expect(pages[1]?.heightMm).toBeLessThanOrEqual(2000)
})

test('a printer gets its receipts in the order of the sales, however long they are', async () => {
  const print = (lines: number) =>
    printing.print(receipt(lines, 0), { printerName: 'Till', copies: 1, paper: { rollWidthMm: 80 } })
  // All three start at once, and the one-line receipt in the middle would overtake the long one if
  // jobs weren't kept in order.
  await Promise.all([300, 1, 60].map(print))
  await expect.poll(() => cups.jobs().length).toBe(jobsBefore + 3)
  const heights = cups
    .jobs()
    .slice(jobsBefore)
    .map(({ pdf }) => pagesOf(pdf)[0]?.heightMm ?? 0)
  const [long, short, middle] = heights
  // The jobs must have arrived as long, short, middle, so sorting their heights has to give short,
  // middle, long.
  expect(heights.toSorted((a, b) => a - b)).toEqual([short, middle, long])
})

// The empty name and "Till/2" are refused before `lp` runs, which would take the latter for
// "Till". "Closed" is in the list of queues, so its job fails with the first line that `lp` wrote.
test.each([
  ['Gone', { code: 'printerMissing', printer: 'Gone' }],
  ['', { code: 'printerMissing', printer: '' }],
  ['Till/2', { code: 'printerMissing', printer: 'Till/2' }],
  ['-h', { code: 'printerMissing', printer: '-h' }],
  ['Closed', { code: 'printRefused', words: 'lp: Destination "Closed" is not accepting jobs.' }],
  [undefined, { code: 'noDisplay' }],
] as const)('a job for the printer %j fails with its reason, and goes to no other', async (name, reason) => {
  await expect(printing.print(NOTE, onA4(name))).rejects.toMatchObject({ reason })
  // `printedJob` accepts a single new job, so this one also proves that the failed job reached no
  // queue.
  await printing.print(testPage('', 'next'), onA4('Office'))
  expect(await printedJob()).toMatchObject({
    queue: 'Office',
    options: expect.arrayContaining(['media=A4']),
    pages: [{ widthMm: 210, heightMm: 297, text: 'next' }],
  })
})

test('without CUPS there are no printers, and a job says why', async () => {
  // No server answers at this path, so `queues` gives undefined: the list turns that into no
  // printers, a failed job into `printerUnreachable`.
  vi.stubEnv('CUPS_SERVER', join(printing.userData, 'no-socket'))
  expect(await printing.listPrinters()).toEqual([])
  await expect(printing.print(NOTE, onA4('Till'))).rejects.toMatchObject({
    reason: { code: 'printerUnreachable', printer: 'Till' },
  })
})

test('without a named printer the user chooses one, and cancelling is no success', async () => {
  const programs = join(printing.userData, 'programs')
  const zenity = installTestZenity(programs)
  // The scripted dialog program comes first in `PATH`, so it is found before an installed one.
  vi.stubEnv('PATH', programs + delimiter + process.env.PATH)
  vi.stubEnv('DISPLAY', ':scripted')
  const nextDialog = () => vi.waitUntil(zenity.takeOpenDialog, { timeout: 60_000 })

  // The expectation is attached before the dialog is answered, so the rejection is handled from
  // the start. Awaiting it here would hang, since the job waits for the dialog.
  const cancelled = expect(printing.print(NOTE, onA4())).rejects.toMatchObject({
    reason: { code: 'printCancelled' },
  })
  ;(await nextDialog()).cancel()
  await cancelled
  const printed = printing.print(NOTE, onA4())
  ;(await nextDialog()).accept('Till')
  await printed
  expect(await printedJob()).toMatchObject({ queue: 'Till' })
})

import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { buffer } from 'node:stream/consumers'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { HostFailureReason } from '../desktop-host.ts'
import { createDialogs } from '../dialogs/index.ts'
import { TestWindows } from '../test-windows.ts'
import type { ReadyPrinter } from '../windows/prepare-printer.ts'
import type { DrawingPage, PictureSize } from './drawing-page.ts'
import type { SpoolJob } from './spooler.ts'
import { windowsSpooler } from './windows-spooler.ts'

let folder = ''
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'kolven-spooler-'))
})
afterEach(() => rmSync(folder, { recursive: true }))

/**
 * The answer to `preparePrinter`. Its pages are 600 dots long, so a receipt of 1080 rows needs two
 * of them.
 */
const TILL: ReadyPrinter = {
  printerName: 'الكاشير',
  copies: 2,
  settings: Buffer.from('settings'),
  size: {
    width: 576,
    height: 600,
    dotsPerInchAcross: 203,
    dotsPerInchDown: 203,
    paperWidth: 576,
    paperHeight: 600,
    leftMargin: 0,
    topMargin: 0,
  },
}

/** Prints a receipt of two pages, 80 by 150 mm. */
function scripted(...answers: unknown[]) {
  const windows = new TestWindows()
  // The order is the script: the first answer goes to the first question. An `Error` among them
  // stands for a step of Windows that fails.
  windows.answers.push(...answers)
  const drawn: PictureSize[] = []
  const page: Omit<DrawingPage, 'page' | 'step' | 'clear'> = {
    load: async () => 2,
    async *draw(index: number, size: PictureSize) {
      drawn.push(size)
      // The text names its page, so a test can tell from a file's content which page it holds.
      yield Buffer.from(`page ${index}`)
    },
    [Symbol.dispose]() {},
  }
  // The dialogs ask the same `windows`, so their answers come from the same list and their
  // questions show up in `asked`.
  const dialogsUntil = (ending: AbortSignal) => createDialogs(windows, { documents: async () => '' }, ending)
  const ending = new AbortController().signal
  const spooler = windowsSpooler(windows, ending, dialogsUntil, async () => page as DrawingPage)
  const receipt = { printerName: TILL.printerName, copies: 2, roll: { widthMm: 80, heightMm: 150 } }
  const saved: [path: string, content: string][] = []
  const saveFile: SpoolJob['saveFile'] = async (path, content) =>
    void saved.push([path, (await buffer(content)).toString()])
  const pdfFile = join(folder, 'job.pdf')
  writeFileSync(pdfFile, '%PDF-')
  // The changes come last, so a test can override any field of the receipt.
  const submit = (changes: Partial<SpoolJob> = {}) =>
    spooler.submit({ pdfFile, title: 'فاتورة 1/2', saveFile, ...receipt, ...changes })
  return { windows, spooler, drawn, saved, submit }
}

test('a stopped spooler is not taken for a machine without printers', async () => {
  const { spooler } = scripted(['Office', 'مستودع'], new Error('The RPC server is unavailable'))
  expect(await spooler.listPrinters()).toEqual([
    { name: 'Office', displayName: 'Office' },
    { name: 'مستودع', displayName: 'مستودع' },
  ])
  await expect(spooler.listPrinters()).rejects.toMatchObject({ reason: { code: 'noPrintService' } })
})

test('a receipt is drawn in the dots of its printer, and in parts where the pages are shorter', async () => {
  const { windows, drawn, submit } = scripted(TILL, 'printed')
  await submit()
  // Two pages are drawn once each, although there are two copies and each page goes out in two
  // parts. The height is 576 * 150 / 80 = 1080.
  expect(drawn).toEqual(Array(2).fill({ width: 576, height: 1080, bitsPerDot: 1 }))
  const [, job] = windows.asked as [unknown, { input: { parts: { file: string; rowCount: number }[] } }]
  expect(job).toMatchObject({ task: 'printPictures', input: { printer: TILL, isReceipt: true } })
  // The files are read after `submit` has resolved, so they must still exist then. Both parts of a
  // page hold the same picture and differ in their rows: 600 and the remaining 480.
  expect(job.input.parts.map(({ file, rowCount }) => [readFileSync(file, 'utf8'), rowCount])).toEqual([
    ['page 0', 600],
    ['page 0', 480],
    ['page 1', 600],
    ['page 1', 480],
  ])
})

test('a long job has more time than a short one', async () => {
  using timeout = vi.spyOn(globalThis, 'setTimeout')
  await scripted(TILL, 'printed').submit()
  await scripted({ ...TILL, copies: 60 }, 'printed').submit()
  // Picks the second and the fourth timer by position, so it counts on two timers per job, the
  // second being the one for printing. Another call of `setTimeout` in a job would shift them.
  const [, short = 0, , long = 0] = timeout.mock.calls.map(([, ms]) => ms)
  expect(long).toBeGreaterThan(5 * short)
})

test('a printer that makes PDF files gets our own dialog, and the PDF as it is', async () => {
  const file = 'C:\\Users\\نورة\\فاتورة.pdf'
  const { windows, saved, drawn, submit } = scripted('makesPdf', file)
  await submit()
  expect(saved).toEqual([[file, '%PDF-']])
  // Exactly two questions: no pictures are sent to a printer. The slash of the title becomes a
  // hyphen, because Windows allows none in a file name.
  expect(windows.asked).toMatchObject([
    { task: 'preparePrinter' },
    { task: 'chooseFileToSave', input: { name: 'فاتورة 1-2.pdf' } },
  ])
  expect(drawn).toEqual([])
})

const refused = (words: string) => ({ code: 'printRefused', words }) as const
// Where there are two answers, the first lets the job get past the preparation and the second ends
// it. The `null` is a file dialog closed without a choice.
test.each<[string, unknown[], HostFailureReason]>([
  ['a missing printer', ['missing'], { code: 'printerMissing', printer: TILL.printerName }],
  ['a machine without printers', ['noPrinters'], { code: 'noPrinters' }],
  ['a cancelled dialog', ['cancelled'], { code: 'printCancelled' }],
  ['a cancelled file for a PDF', ['makesPdf', null], { code: 'printCancelled' }],
  ['a driver that refuses its settings', [new Error('Access is denied.')], refused('Access is denied.')],
  ['a cancelled job', [TILL, 'cancelled'], { code: 'printCancelled' }],
  ['a driver that fails at the job', [TILL, new Error('Out of paper.')], refused('Out of paper.')],
])('%s is a failure with its reason', async (_, answers, reason) => {
  await expect(scripted(...answers).submit()).rejects.toMatchObject({ reason })
})

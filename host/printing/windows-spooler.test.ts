import { expect, test } from 'vitest'
import type { Outcome } from '../system.ts'
import { POWERSHELL, TestWindows } from '../test-windows.ts'
import { printFailure } from './failures.ts'
import { programRunner, type SpoolJob } from './spooler.ts'
import { windowsSpooler } from './windows-spooler.ts'

const printerName = `الكاشير'); Remove-Item C:\\ # "$(calc)"`
const RECEIPT: SpoolJob = {
  pdfFile: 'C:\\Users\\نورة\\Temp\\$(calc)\\job.pdf',
  printerName,
  copies: 2,
  roll: { widthMm: 80, heightMm: 127 },
}

const says = (stdout: string): Outcome => ({ status: 0, stdout: `\ufeff${stdout}\r\n`, stderr: '' })

function scripted(outcome: Outcome) {
  const windows = new TestWindows()
  windows.outcomes.push(outcome)
  return { windows, spooler: windowsSpooler(windows, programRunner(windows, new AbortController().signal)) }
}

test.each([[[]], [['Office laser', printerName, '\\\\server\\مستودع']]])(
  'the printers %j are listed',
  async names => {
    const { spooler } = scripted(says(names.map(name => Buffer.from(name).toString('base64')).join('\r\n')))
    expect(await spooler.listPrinters()).toEqual(names.map(name => ({ name, displayName: name })))
  },
)

test('a stopped spooler is not taken for a machine without printers', async () => {
  const { spooler } = scripted({ status: 1, stdout: '', stderr: 'The RPC server is unavailable' })
  await expect(spooler.listPrinters()).rejects.toThrow(printFailure('noService').message)
})

test('a named printer shows no dialog, and its name and the file are never part of the script', async () => {
  const { windows, spooler } = scripted(says('printed'))
  await spooler.submit(RECEIPT)
  const values = { KOLVEN_PRINTER: printerName, KOLVEN_FILE: RECEIPT.pdfFile, KOLVEN_COPIES: '2' }
  const paper = { KOLVEN_PAPER: 'roll', KOLVEN_WIDTH: '315', KOLVEN_HEIGHT: '500' }
  expect(windows.executed).toMatchObject([{ program: POWERSHELL, environment: { ...values, ...paper } }])
  expect(windows.executed[0]?.args.join(' ')).not.toMatch(/calc|Windows\.Forms/)
})

test('without a name the print dialog comes, and the script reads only values that it is given', async () => {
  const { windows, spooler } = scripted(says('printed'))
  await spooler.submit({ ...RECEIPT, printerName: undefined, roll: undefined })
  const { args = [], environment = {} } = windows.executed[0] ?? {}
  expect(args.at(-1)).toContain('PrintDialog')
  expect(environment).toMatchObject({ KOLVEN_PAPER: 'a4', KOLVEN_WIDTH: '827', KOLVEN_HEIGHT: '1169' })
  expect(Object.keys(environment)).toEqual(
    expect.arrayContaining(args.at(-1)?.match(/(?<=\$env:)\w+/g) ?? ['none']),
  )
})

test.each<[string, Outcome, Error]>([
  ['a missing printer', says('missing'), printFailure('printerMissing', { detail: printerName })],
  ['a cancelled dialog', says('cancelled'), printFailure('cancelled')],
  ['a script that ends early', says(''), printFailure('refused', { detail: 'exit code 0' })],
  [
    "the driver's error",
    { status: 1, stdout: 'printed', stderr: 'Access is denied\r\nAt line:70 char:3' },
    printFailure('refused', { detail: 'Access is denied' }),
  ],
])('%s is a failure with its reason', async (_, outcome, failure) => {
  await expect(scripted(outcome).spooler.submit(RECEIPT)).rejects.toThrow(failure.message)
})

test('a program that hangs is ended, and the job fails', async () => {
  const windows = new TestWindows()
  windows.execute = (_command, signal?: AbortSignal) =>
    new Promise(resolve =>
      signal?.addEventListener('abort', () => resolve({ status: null, stdout: '', stderr: '' })),
    )
  const run = programRunner(windows, new AbortController().signal)
  await expect(run({ program: POWERSHELL, args: [] }, 10)).rejects.toEqual(printFailure('noAnswer'))
})

import { expect, test } from 'vitest'
import type { Outcome } from '../system.ts'
import { POWERSHELL, TestWindows } from '../test-windows.ts'
import { createDialogs, dialogFailures } from './index.ts'

const hostile = "نورة's $(Remove-Item) `x"
const filter = { name: 'Excel', extension: 'xlsx' }
const cancelled: Outcome = { status: 1, stdout: '', stderr: '' }
const chose = (path: string): Outcome => ({
  status: 0,
  stdout: `\ufeff${Buffer.from(path).toString('base64')}\r\n`,
  stderr: '',
})

function answering(...outcomes: Outcome[]) {
  const windows = new TestWindows()
  windows.outcomes.push(...outcomes)
  const dialogs = createDialogs(
    windows,
    { documents: async () => 'C:\\Documents' },
    new AbortController().signal,
  )
  return { windows, dialogs }
}

/** The values of the last script, which must read each of them and hold none in its text. */
function valuesOf({ executed }: TestWindows) {
  const { program, args = [], environment = {} } = executed.at(-1) ?? {}
  const script = args.at(-1) ?? ''
  expect(program).toBe(POWERSHELL)
  // double quotes don't survive PowerShell's command line
  expect(script).not.toMatch(/Remove-Item|"|[^\n -~]/)
  expect(new Set(script.match(/(?<=\$env:)\w+/g))).toEqual(new Set(Object.keys(environment)))
  return environment
}

test('the save dialog gets folder, name and filter as data, and an Arabic path comes back intact', async () => {
  const { windows, dialogs } = answering(chose('D:\\تقارير\\المبيعات 1.2'), cancelled)
  const proposed = `C:\\المستندات\\${hostile}.xlsx`
  expect(await dialogs.saveFile({ proposed, filter })).toBe('D:\\تقارير\\المبيعات 1.2.xlsx')
  expect(valuesOf(windows)).toMatchObject({
    KOLVEN_FOLDER: 'C:\\المستندات',
    KOLVEN_NAME: `${hostile}.xlsx`,
    KOLVEN_FILTER: 'Excel (*.xlsx)|*.xlsx',
  })
  expect(await dialogs.saveFile({ proposed: 'a.xlsx', filter })).toBeNull()
  expect(valuesOf(windows)).toMatchObject({ KOLVEN_FOLDER: '', KOLVEN_NAME: 'a.xlsx' })
})

test('a folder is chosen, also on another machine', async () => {
  const { windows, dialogs } = answering(chose('\\\\server\\الأرشيف\\2026'))
  expect(await dialogs.chooseFolder({ title: hostile, proposed: 'C:\\a' })).toBe('\\\\server\\الأرشيف\\2026')
  expect(valuesOf(windows)).toEqual({ KOLVEN_TITLE: hostile, KOLVEN_FOLDER: 'C:\\a' })
})

test('a question runs in the direction of its text', async () => {
  const { windows, dialogs } = answering(cancelled)
  const question = { title: 'T', buttons: ['إلغاء', 'نقل'], cancelButton: 0 } as const
  expect(await dialogs.ask({ ...question, message: hostile })).toBe(0)
  expect(valuesOf(windows)).toMatchObject({
    KOLVEN_NO: 'إلغاء',
    KOLVEN_YES: 'نقل',
    KOLVEN_RIGHT_TO_LEFT: 'Yes',
  })
  expect(await dialogs.ask({ ...question, message: 'Move نورة?' })).toBe(1)
  expect(valuesOf(windows)).toMatchObject({ KOLVEN_RIGHT_TO_LEFT: 'No' })
})

test('a script that fails, or a missing PowerShell, is no cancel', async () => {
  const { windows, dialogs } = answering({ status: 2, stdout: '', stderr: 'Cannot add type.\r\n' })
  const save = () => dialogs.saveFile({ proposed: 'a.xlsx', filter })
  await expect(save()).rejects.toMatchObject({ message: dialogFailures.failed, cause: 'Cannot add type.' })
  windows.programs = []
  await expect(save()).rejects.toThrow(dialogFailures.failed)
})

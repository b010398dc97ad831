import { globSync } from 'node:fs'
import { join } from 'node:path'
import { TESTS, tellResult } from '../checks.ts'
import { root } from '../root.ts'
import { runBesideWindows } from './run-beside-windows.ts'
import type { BesideWindows } from './set-up-windows.ts'
import { WINDOWS_NODE } from './windows-command.ts'

/**
 * What `npm test` runs on Windows too: tests of what depends on the system (files, locks, the database, processes, the
 * host), and few stories that hold much.
 */
export const DEPENDS_ON_SYSTEM: readonly string[] = [
  'host/dialogs/windows-dialogs',
  'host/on-windows',
  'host/windows',
  'main/assembly/system-authorities',
  'main/backup/backup.test',
  'main/backup/killed-restore',
  'main/backup/restore.test',
  'main/runtime/database/database-runtime',
  'main/runtime/database/killed-process',
  'main/runtime/files',
  'main/tracks/track-change',
  'stories/backup',
  'stories/installed-build',
  'stories/invoice-design',
  'stories/paper-from-windows',
]

/** They print or read paper with programs of Linux. */
const ON_PAPER = [
  'host/printing/cups-spooler.test.ts',
  'host/printing/pdf.test.ts',
  'host/printing/test-cups.test.ts',
]
/** The stories that print. All programs of one Windows share one list of printers, so these run one after the other. */
const PRINTING = ['tools/stories/e-invoicing.test.ts', 'tools/stories/paper-from-windows.test.ts']

/**
 * What these open takes the keyboard, which only one window of a Windows can have. They run one after the other: Wine's
 * server hangs when several join each other for it at once.
 */
const AT_THE_KEYBOARD = [
  'host/dialogs/windows-dialogs.test.ts',
  'host/windows/driver-dialogs.test.ts',
  'host/windows/open-document.test.ts',
  'host/windows/reveal-in-folder.test.ts',
]

const except = (...files: readonly string[]): string[] => files.map(file => `--exclude=${file}`)

/** Runs the tests whose files hold one of the words, or all. */
export async function testOnWindows(beside: BesideWindows, words: readonly string[]): Promise<boolean> {
  const files = globSync('*/**/*.test.ts', { cwd: root, exclude: ['node_modules', ...ON_PAPER] })
  const unknown = words.filter(word => !files.some(file => file.includes(word)))
  if (unknown.length > 0) {
    console.error(`No test that runs on Windows has a path with "${unknown.join('" or "')}"`)
    return false
  }
  const inWindows = [join(import.meta.dirname, 'in-windows.ts'), WINDOWS_NODE]
  const inside = [...inWindows, ...TESTS, ...except('tools/**', ...ON_PAPER, ...AT_THE_KEYBOARD), ...words]
  const wanted = (file: string) => words.length === 0 || words.some(word => file.includes(word))
  const printing = PRINTING.filter(wanted)
  const atTheKeyboard = AT_THE_KEYBOARD.filter(wanted)
  const parts = {
    // one process of Wine serves all programs of a Windows, and all tests would keep it too busy
    ...(words.length === 0
      ? {
          'inside Windows, one half': [...inside, '--shard=1/2'],
          'inside Windows, the other half': [...inside, '--shard=2/2'],
        }
      : { 'inside Windows': inside }),
    ...(atTheKeyboard.length > 0 && {
      'dialogs on Windows': [...inWindows, ...TESTS, ...atTheKeyboard, '--no-file-parallelism'],
    }),
    'stories on Windows': [...TESTS, '--project=long', ...except('host/**', ...PRINTING), ...words],
    ...(printing.length > 0 && { 'paper from Windows': [...TESTS, ...printing, '--no-file-parallelism'] }),
  }
  console.log('\n— Windows …')
  // each has a Windows of its own, which has one list of printers and one window in front
  const passed = await Promise.all(
    Object.entries(parts).map(([name, program]) =>
      passesQuietly(name, beside(process.execPath, ...program, ...OPTIONS)),
    ),
  )
  return passed.every(Boolean)
}

const OPTIONS = [
  '--passWithNoTests',
  '--reporter=dot',
  '--reporter=./tools/wine/end-what-hangs.ts',
  '--reporter=./tools/wine/name-failures.ts',
  '--maxWorkers=50%',
]

/** The parts run at once, so each tells what it has to say at its end. */
async function passesQuietly(name: string, command: readonly string[]): Promise<boolean> {
  const start = performance.now()
  const { code, output } = await runBesideWindows(name, command)
  if (code !== 0) process.stdout.write(output)
  tellResult(name, code === 0, start)
  return code === 0
}

import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { join } from 'node:path'
import { TESTS, tellResult } from '../checks.ts'
import { root } from '../root.ts'
import type { BesideWindows } from './set-up-windows.ts'
import { WINDOWS_NODE } from './windows-command.ts'

/**
 * What `npm test` runs on Windows too: tests of what depends on the system (files, locks, the database, processes, the
 * host), and few stories that hold much.
 */
export const DEPENDS_ON_SYSTEM: readonly string[] = [
  'host/on-windows',
  'host/windows',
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

/** The stories that print. All programs of one Windows share one list of printers, so these run one after the other. */
const PRINTING = ['tools/stories/e-invoicing.test.ts', 'tools/stories/paper-from-windows.test.ts']

/** Runs the tests whose files hold one of the words, or all. */
export async function testOnWindows(beside: BesideWindows, words: readonly string[]): Promise<boolean> {
  const inWindows = [join(import.meta.dirname, 'in-windows.ts'), WINDOWS_NODE]
  // they read paper with programs of Linux
  const onPaper = 'host/printing/{cups-spooler,pdf}.test.ts'
  const printing = PRINTING.filter(file => words.length === 0 || words.some(word => file.includes(word)))
  const parts = {
    'inside Windows': [...inWindows, ...TESTS, '--exclude=tools/**', `--exclude=${onPaper}`, ...words],
    'stories on Windows': [
      ...TESTS,
      '--project=long',
      '--exclude=host/**',
      ...PRINTING.map(file => `--exclude=${file}`),
      ...words,
    ],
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

const OPTIONS = ['--passWithNoTests', '--reporter=dot', '--maxWorkers=50%']

/** The parts run at once, so each tells what it has to say at its end. */
async function passesQuietly(name: string, [program = '', ...args]: readonly string[]): Promise<boolean> {
  const start = performance.now()
  const child = spawn(program, args, { cwd: root, stdio: ['ignore', 'pipe', 'pipe'] })
  const output: Buffer[] = []
  for (const stream of [child.stdout, child.stderr]) stream.on('data', part => output.push(part))
  const [code] = await once(child, 'close')
  if (code !== 0) process.stdout.write(Buffer.concat(output))
  tellResult(name, code === 0, start)
  return code === 0
}

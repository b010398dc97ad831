import { execFile, spawn } from 'node:child_process'
import { once } from 'node:events'
import {
  closeSync,
  mkdirSync,
  mkdtempSync,
  openSync,
  readdirSync,
  readFileSync,
  rmSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import { promisify } from 'node:util'
import { endWithTests } from '#main/testing/end-with-tests.ts'

interface PrintedJob {
  readonly queue: string
  readonly copies: number
  /** The job's options as the driver gets them, such as "media=A4". */
  readonly options: readonly string[]
  /** What came out: PostScript, if Windows printed it. */
  readonly pdf: Buffer
}

export interface TestCups extends AsyncDisposable {
  /** Leads the CUPS programs of a process to this server. */
  readonly environment: { readonly CUPS_SERVER: string }
  /** What has come out of the queues so far, in the order in which it was sent. */
  jobs(): PrintedJob[]
  /** Runs one of the administrator's programs, such as `cupsreject`. */
  administer(program: string, ...args: string[]): Promise<unknown>
}

const startMs = 60_000

/** Stands where the printer's cable would. Its arguments: job, user, title, copies, options, file. */
const backend = `#!/bin/sh
out="\${DEVICE_URI#folder:}/$1"
cat "$6" > "$out.pdf" && printf '%s\\n' "$PRINTER" "$4" "$5" > "$out.tmp" && mv "$out.tmp" "$out.job"
`

/**
 * Starts Debian's CUPS on a socket of its own, with queues that write their jobs to files. `queues` maps each
 * name to its description; the first is the default printer.
 */
export async function startTestCups(queues: Readonly<Record<string, string>>): Promise<TestCups> {
  const folder = mkdtempSync(join(tmpdir(), 'kolven-cups-'))
  const out = join(folder, 'out')
  const environment = { CUPS_SERVER: join(folder, 'socket') }
  writeServerFiles(folder, environment.CUPS_SERVER)
  const log = join(folder, 'log')
  const args = ['-f', '-c', join(folder, 'cupsd.conf'), '-s', join(folder, 'cups-files.conf')]
  // what it says before it has read its files goes to the log too
  const words = openSync(log, 'a')
  const server = endWithTests(spawn('/usr/sbin/cupsd', args, { stdio: ['ignore', words, words] }))
  closeSync(words)
  await once(server, 'spawn')
  const ended = once(server, 'exit')

  const run = (program: string, ...args: string[]) =>
    promisify(execFile)(program, args, { env: { ...process.env, ...environment, LC_ALL: 'C' } })
  const administer = (program: string, ...args: string[]) => run(`/usr/sbin/${program}`, ...args)

  const deadline = Date.now() + startMs
  while (!(await run('lpstat', '-r')).stdout.includes('is running')) {
    if (server.exitCode !== null || Date.now() > deadline)
      throw new Error(`CUPS did not start:\n${readFileSync(log, 'utf8')}`)
    await delay(20)
  }
  for (const [name, description] of Object.entries(queues))
    await administer('lpadmin', '-p', name, '-D', description, '-v', `folder:${out}`, '-E')
  const [first] = Object.keys(queues)
  if (first) await administer('lpadmin', '-d', first)

  return {
    environment,
    administer,
    jobs: () => readJobs(out),
    async [Symbol.asyncDispose]() {
      server.kill()
      await ended
      rmSync(folder, { recursive: true, force: true })
    },
  }
}

function writeServerFiles(folder: string, socket: string): void {
  for (const name of ['out', 'spool', 'cache', 'state', 'bin/backend'])
    mkdirSync(join(folder, name), { recursive: true })
  symlinkSync('/usr/lib/cups/daemon', join(folder, 'bin', 'daemon'))
  // with this mode the backend runs as the server's own user, who may write to the folder
  writeFileSync(join(folder, 'bin', 'backend', 'folder'), backend, { mode: 0o700 })
  writeFileSync(
    join(folder, 'cupsd.conf'),
    `Listen ${socket}
    Browsing No
    <Policy default>
    <Limit All>
    Order deny,allow
    </Limit>
    </Policy>\n`,
  )
  writeFileSync(
    join(folder, 'cups-files.conf'),
    `ServerRoot ${folder}
    ServerBin ${folder}/bin
    RequestRoot ${folder}/spool
    CacheDir ${folder}/cache
    StateDir ${folder}/state
    ErrorLog ${folder}/log
    AccessLog ${folder}/log
    PageLog ${folder}/log
    Printcap ${folder}/printcap\n`,
  )
}

function readJobs(out: string): PrintedJob[] {
  const ids = readdirSync(out).flatMap(name => (name.endsWith('.job') ? [Number.parseInt(name, 10)] : []))
  return ids
    .toSorted((a, b) => a - b)
    .map(id => {
      const [queue = '', copies, options = ''] = readFileSync(join(out, `${id}.job`), 'utf8').split('\n')
      const pdf = readFileSync(join(out, `${id}.pdf`))
      return { queue, copies: Number(copies), options: options.split(' '), pdf }
    })
}

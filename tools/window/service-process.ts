import { spawn } from 'node:child_process'
import { endWithTests } from '#main/testing/end-with-tests.ts'
import { SERVICE_SCRIPT } from '../build.ts'
import { testsWindows, WINDOWS_NODE, windowsCommand } from '../wine/windows-command.ts'
import { closeWindow } from './close-window.ts'
import { patienceMs } from './eventually.ts'

export interface Start {
  /** The application's data folder. */
  readonly folder: string
  /** The launcher of an installed build, in place of this project's service. */
  readonly launcher?: string
  readonly environment?: Readonly<Record<string, string>>
}

const runsOnWindows = ({ environment }: Start) => testsWindows && !environment?.KOLVEN_CLOUD // the hosting runs Linux

/** The command that starts the application on the tested system. */
export function applicationCommand(start: Start, ...args: string[]): string[] {
  const { folder, launcher, environment } = start
  const node = runsOnWindows(start) ? WINDOWS_NODE : process.execPath
  const own = [...(launcher ? [launcher] : [node, SERVICE_SCRIPT]), `--user-data-dir=${folder}`, ...args]
  return runsOnWindows(start) ? windowsCommand(own, environment) : own
}

/** Spawns the application as a child process without a display. */
export function startServiceProcess(start: Start, ...args: string[]) {
  const { folder, environment } = start
  const [program = '', ...rest] = applicationCommand(start, ...args)
  const child = endWithTests(
    spawn(program, rest, {
      env: { ...process.env, DISPLAY: '', WAYLAND_DISPLAY: '', ...environment },
      stdio: ['ignore', 'pipe', 'pipe'],
    }),
  )
  let log = ''
  for (const stream of [child.stdout, child.stderr])
    stream.on('data', text => {
      log += text
    })
  const ended = new Promise<number | null>(resolve => child.once('close', resolve))
  const failure = async () => new Error(`The application ended with ${await ended}:\n${log}`)

  /** Kills an application that ignores SIGTERM, or the test would hang and never say why it failed. */
  function end(): Promise<number | null> {
    // a signal would end Wine, and not tell the application
    if (runsOnWindows(start)) void closeWindow(folder, ended)
    else child.kill('SIGTERM')
    const force = setTimeout(() => child.kill('SIGKILL'), patienceMs)
    return ended.finally(() => clearTimeout(force))
  }

  /** Ends the application, and throws with the log unless the exit code is 0. */
  async function stop(): Promise<void> {
    if ((await end()) !== 0) throw await failure()
  }
  return {
    processId: child.pid ?? Number.NaN,
    stop,
    /** Awaits `work`; throws with the log if the application exits first. */
    async whileRunning<Value>(work: Promise<Value>): Promise<Value> {
      try {
        return await Promise.race([work, failure().then(error => Promise.reject(error))])
      } catch (error) {
        await end()
        throw error
      }
    },
  }
}

/*
 * Times how long the application takes to paint its first window, with an empty browser window as
 * the yardstick, and reads the memory and request times of the application once it is up.
 * `measureWindow` alternates the two through `whileRunning`, which starts a process, attaches to
 * its page, passes the measurements on and ends the process again. Both use the same debugging
 * port and one temporary folder, so a run has to be over before the next begins.
 */
import { type ChildProcess, spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import { browserArguments } from '#host/browser-arguments.ts'
import { findBrowser } from '#host/find-browser.ts'
import { root } from '../root.ts'
import { attachToPage } from '../window/attached-page.ts'
import { type Figure, median } from './figure.ts'
import { residentMegabytes } from './memory.ts'

const STARTS = 5
const PORT = 9333
/**
 * Polls every 5 ms until the page has a paint entry. `timeOrigin + startTime` is a time since the
 * epoch, so it can be set against the `Date.now()` taken before the process started.
 */
const FIRST_PAINT = `new Promise(resolve => {
  const painted = () => {
    const [paint] = performance.getEntriesByType('paint')
    paint ? resolve(performance.timeOrigin + paint.startTime) : setTimeout(painted, 5)
  }
  painted()
})`
const REQUESTS = `(async () => {
  const times = []
  for (let i = 0; i < 1000; i++) {
    const start = performance.now()
    await desktopApi.app.getVersion()
    times.push(performance.now() - start)
  }
  return times
})()`

interface Running {
  readonly start: () => ChildProcess
  readonly address: string
}

/** Starts the application, and an empty browser window, several times in turn. */
export async function measureWindow(): Promise<Figure[]> {
  const folder = mkdtempSync(join(tmpdir(), 'kolvenpos-bench-'))
  const application: Running = {
    address: 'https://app.kolvenpos.localhost',
    start: () =>
      spawn(
        process.execPath,
        [
          join(root, 'tools', 'start.ts'),
          `--user-data-dir=${folder}/data`,
          `--remote-debugging-port=${PORT}`,
        ],
        { stdio: 'ignore' },
      ),
  }
  const emptyWindow: Running = { address: 'data:', start: () => startEmptyWindow(join(folder, 'empty')) }
  const painted: number[] = []
  const emptyPainted: number[] = []
  let requests: number[] = []
  let memory = 0
  try {
    // the first start of each creates its folders, and isn't counted
    for (let run = 0; run <= STARTS; run++) {
      const empty = await whileRunning(emptyWindow, async ({ paintedAfter }) => paintedAfter)
      const own = await whileRunning(application, async ({ paintedAfter, evaluate, pid }) => {
        // Only the last run pays for this: two seconds to settle, then the memory, and the
        // thousand requests after it, since they would disturb an idle reading. `paintedAfter` was
        // taken earlier, so the wait doesn't enter it.
        if (run === STARTS) {
          await delay(2000)
          memory = residentMegabytes(pid)
          requests = await evaluate<number[]>(REQUESTS)
        }
        return paintedAfter
      })
      // Runs 0 to 5 are six starts, of which five reach the medians.
      if (run === 0) continue
      emptyPainted.push(empty)
      painted.push(own)
    }
  } finally {
    rmSync(folder, { recursive: true, force: true })
  }
  return [
    {
      name: 'a request through the window',
      measured: median(requests),
      against: requests.toSorted((a, b) => a - b)[Math.floor(requests.length * 0.95)] ?? Number.NaN,
      reference: 'its own 95th percentile',
      unit: 'ms',
      aim: { value: 3 },
    },
    {
      name: 'from start to a painted window',
      measured: median(painted),
      against: median(emptyPainted),
      reference: 'an empty browser window',
      unit: 'ms',
      aim: { ratio: 2 },
    },
    {
      name: 'memory of the idle service process',
      measured: memory,
      against: await memoryOfEmptyProcess(),
      reference: 'an empty Node process',
      unit: 'MB',
      aim: { value: 150 },
    },
  ]
}

function startEmptyWindow(profile: string): ChildProcess {
  const frame = { title: 'Empty', width: 1440, height: 900, background: '#f8f8ff' }
  const headless = !process.env.DISPLAY && !process.env.WAYLAND_DISPLAY
  const args = browserArguments(frame, { headless, debuggingPort: String(PORT) })
  const page = '--app=data:text/html,<title>Empty</title><body>Empty'
  // The last of the browser's arguments gives way to the empty page.
  return spawn(findBrowser() as string, [`--user-data-dir=${profile}`, ...args.slice(0, -1), page], {
    stdio: ['ignore', 'ignore', 'ignore', 'pipe', 'pipe'],
  })
}

async function whileRunning(
  { start, address }: Running,
  measure: (page: {
    paintedAfter: number
    pid: number
    evaluate: <Value>(script: string) => Promise<Value>
  }) => Promise<number>,
): Promise<number> {
  // Taken before the spawn, so the start of the process counts: started at 1,000 and painted at
  // 1,420 gives 420 ms.
  const startedAt = Date.now()
  const child = start()
  // Listening from the start, because an exit that came before the listener would leave the
  // `finally` block waiting for ever.
  const ended = once(child, 'exit')
  const { close, evaluate } = await attachToPage(PORT, address)
  try {
    const paintedAfter = (await evaluate<number>(FIRST_PAINT)) - startedAt
    return await measure({ paintedAfter, pid: child.pid as number, evaluate })
  } finally {
    close()
    child.kill()
    await ended
  }
}

async function memoryOfEmptyProcess(): Promise<number> {
  const child = spawn(process.execPath, ['-e', 'setTimeout(() => {}, 60000)'])
  // Time for Node to finish starting; the 60-second timer keeps the process alive meanwhile.
  await delay(500)
  const memory = residentMegabytes(child.pid as number)
  child.kill()
  return memory
}

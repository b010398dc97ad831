/*
 * Starts real child processes that open a browser window, sends them signals, and compares the
 * words they print, their exit codes and the browsers found in `/proc`. Every test gets a fresh
 * folder, which is the child's application argument and also identifies its browsers. Each started
 * process is recorded, so that the clean-up can kill it and wait for its browser.
 */
import { type ChildProcess, spawn } from 'node:child_process'
import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, describe, expect, test } from 'vitest'

interface Application {
  readonly process: ChildProcess
  readonly words: string[]
  readonly ended: Promise<number | null>
}

let folder: string
let started: Application[]
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'kolven-life-'))
  writeFileSync(join(folder, 'package.json'), '{"version":"1.2.3"}')
  started = []
})
afterEach(async () => {
  for (const { process, ended } of started) {
    process.kill('SIGKILL')
    await ended
  }
  // The browser may outlive its killed parent for a moment, and must be gone before its folder is
  // removed.
  await expect.poll(() => browsers()).toEqual([])
  rmSync(folder, { recursive: true, force: true })
})

function start(): Application {
  const script = join(import.meta.dirname, 'life-cycle.child.ts')
  const child = spawn(process.execPath, [script, folder], { stdio: ['ignore', 'pipe', 'ignore'] })
  const words: string[] = []
  child.stdout.on('data', text => words.push(...String(text).trim().split('\n')))
  // `close` comes after the output has ended, so `words` is complete once this settles; the code
  // is null after a kill by signal.
  const ended = new Promise<number | null>(resolve => child.on('close', resolve))
  started.push({ process: child, words, ended })
  return { process: child, words, ended }
}

async function startUntilLoaded(): Promise<Application> {
  const application = start()
  await expect.poll(() => application.words).toEqual(['loaded'])
  return application
}

/** The main processes of the browsers that show a window of this folder. */
function browsers(): number[] {
  return readdirSync('/proc')
    .filter(name => /^\d+$/.test(name))
    .filter(pid => {
      try {
        const command = readFileSync(`/proc/${pid}/cmdline`, 'utf8')
        // Chromium's helper processes carry `--type=`, so leaving them out gives one process per
        // browser.
        return command.includes(`--user-data-dir=${folder}`) && !command.includes('--type=')
      } catch {
        return false // the process ended while we looked
      }
    })
    .map(Number)
}

describe.skipIf(process.platform !== 'linux')('the process life cycle', () => {
  test.each(['SIGTERM', 'SIGINT', 'SIGHUP'] as const)(
    '%s quits once, in order, and closes the browser',
    async signal => {
      const application = await startUntilLoaded()
      application.process.kill(signal)
      // The second signal finds `quitting` set and starts nothing, as does the `host.quit()` after
      // `closed`, so each word comes once.
      application.process.kill(signal)
      expect(await application.ended).toBe(0)
      expect(application.words).toEqual(['loaded', 'quit', 'closed'])
      expect(browsers()).toEqual([])
    },
  )

  test('a signal during a relaunch ends the process instead', async () => {
    const application = await startUntilLoaded()
    application.process.kill('SIGUSR2')
    // The quit listener takes 50 ms, so the relaunch is still taking down when this arrives;
    // `wasSignalled` then turns the restart into an exit with 0.
    application.process.kill('SIGTERM')
    await expect.poll(() => application.process.exitCode).toBe(0)
    expect(application.words.filter(word => word === 'loaded')).toHaveLength(1)
  })

  test('a killed process leaves no browser behind, and the next start works at once', async () => {
    const first = await startUntilLoaded()
    expect(browsers()).toHaveLength(1)
    first.process.kill('SIGKILL')
    await first.ended
    await startUntilLoaded()
    expect(browsers()).toHaveLength(1)
  })

  test('a browser crash is reported with its reason, and counts as the window closing', async () => {
    const application = await startUntilLoaded()
    process.kill(browsers()[0] as number, 'SIGKILL')
    expect(await application.ended).toBe(0)
    // The reverse order of a signalled quit: here the lost window leads to `host.quit()`, which
    // then runs the quit listener.
    expect(application.words).toEqual(['loaded', 'browser:SIGKILL', 'closed', 'quit'])
  })

  test('a second process is refused, but a relaunched one takes over the data folder', async () => {
    const first = await startUntilLoaded()
    const second = start()
    expect(await second.ended).toBe(3)
    expect(second.words).toEqual(['second'])
    first.process.kill('SIGUSR2')
    // The process is replaced under the same id and keeps its output pipe, so the successor's
    // `loaded` lands in the same array.
    await expect.poll(() => first.words).toEqual(['loaded', 'quit', 'closed', 'loaded'])
    expect(await start().ended).toBe(3)
  })
})

import { spawn } from 'node:child_process'
import { join } from 'node:path'
import type { Readable, Writable } from 'node:stream'
import { setTimeout as delay } from 'node:timers/promises'
import { BrowserUnreachable } from './desktop-host.ts'
import { connectProtocol, type ProtocolClient } from './protocol-client.ts'
import { utf8Locale } from './utf8-locale.ts'

interface Crash {
  readonly reason: string
  readonly exitCode: number
}

export interface Browser {
  readonly protocol: ProtocolClient
  /** Resolves when the process exits; with a `Crash` if the exit wasn't requested. */
  readonly ended: Promise<Crash | undefined>
  /** Asks the browser to quit, and kills it after a timeout. */
  close(): Promise<void>
}

const patienceMs = 10_000
/** The first start on a cheap till, under the eyes of a virus scanner, takes half a minute. */
const answeringMs = 90_000
const closingMs = 3_000
/** The exit codes of a browser whose profile is locked by another. */
const profileInUse = [0, 21]

/** What a browser says on stderr when a policy forbids the private pipe. It shows a blank window then, and stays. */
const FORBIDDEN = /remote debugging is disallowed/i

/**
 * Starts a browser on this profile folder and waits for its first answer over the private pipe. One that stays silent for
 * `answerMs` is ended, with a `BrowserUnreachable`.
 */
export async function startBrowser(
  program: string,
  profile: string,
  args: readonly string[],
  answerMs = answeringMs,
): Promise<Browser> {
  const deadline = Date.now() + Math.min(patienceMs, answerMs)
  for (;;) {
    let isForbidden = false
    let isGivenUp = false
    const { browser, ending } = spawnBrowser(program, profile, args, words => {
      if (isForbidden || !FORBIDDEN.test(words)) return
      isForbidden = true
      giveUp()
    })
    function giveUp(): void {
      isGivenUp = true
      void browser.close()
    }
    const silent = setTimeout(giveUp, answerMs)
    try {
      await browser.protocol.send('Target.setDiscoverTargets', { discover: true })
      return browser
    } catch {
      const { code, words } = await ending
      if (isGivenUp) throw new BrowserUnreachable(isForbidden ? 'forbidden' : 'silent')
      if (!profileInUse.includes(code))
        throw new Error(`The browser ended before it showed a window (${code}). ${words}`.trim())
      // the browser of a killed service process may need a moment to close; later, somebody has closed a blank window
      if (Date.now() > deadline) throw new BrowserUnreachable('silent')
      await delay(100)
    } finally {
      clearTimeout(silent)
    }
  }
}

interface Ending {
  readonly code: number
  readonly signal: string | null
  /** The tail of the browser's stderr. */
  readonly words: string
}

function spawnBrowser(
  program: string,
  profile: string,
  args: readonly string[],
  onWords: (words: string) => void,
): { browser: Browser; ending: Promise<Ending> } {
  const child = spawn(program, [`--user-data-dir=${profile}`, ...args], {
    // crash dumps hold screen contents, and would otherwise go to the user's home folder
    env: {
      ...process.env,
      ...utf8Locale(process.env),
      BREAKPAD_DUMP_LOCATION: join(profile, 'Crash Reports'),
    },
    stdio: ['ignore', 'ignore', 'pipe', 'pipe', 'pipe'],
  })
  let words = ''
  child.stderr?.on('data', (text: Buffer) => {
    words = (words + text).slice(-1000)
    onWords(words)
  })
  const ending = new Promise<Ending>(resolve => {
    child.once('exit', (code, signal) => resolve({ code: code ?? -1, signal, words: words.trim() }))
    child.once('error', error => resolve({ code: -1, signal: null, words: error.message }))
  })
  let closing = false
  const ended = ending.then(({ code, signal }) =>
    closing || code === 0 ? undefined : { reason: signal ?? 'exit', exitCode: code },
  )
  // file descriptors 3 and 4 are the pipes requested above
  const protocol = connectProtocol(child.stdio[3] as Writable, child.stdio[4] as Readable)

  async function close(): Promise<void> {
    closing = true
    protocol.tell('Browser.close')
    const force = setTimeout(() => child.kill('SIGKILL'), closingMs)
    await ended
    clearTimeout(force)
  }
  return { browser: { protocol, ended, close }, ending }
}

import { join } from 'node:path'
import { hiddenBrowserArguments } from '../browser-arguments.ts'
import { type Browser, startBrowser } from '../browser-process.ts'
import { HostFailure } from '../desktop-host.ts'
import { findBrowser } from '../find-browser.ts'
import type { ProtocolSession } from '../protocol-client.ts'
import type { System } from '../system.ts'
import { prepareProfile } from '../window-profile.ts'
import { STEP_MS, within } from './deadline.ts'
import { answerOnlyOwnPages } from './own-pages.ts'

/** A headless browser of its own, so that no document can slow the till's window down or take its keyboard. */
export interface PaperBrowser {
  /** Opens one of `own-pages.ts`. Starts the browser at the first call, and again after it has crashed. */
  openTab(address: string): Promise<Tab>
  /** Ends it for good. */
  close(): Promise<void>
}

export interface Tab extends Disposable {
  readonly page: ProtocolSession
  /** Waits for a command of `page`; fails when the time is over or the page crashes. */
  step<Value>(command: Promise<Value>, ms?: number): Promise<Value>
}

export function createPaperBrowser(system: System, userData: () => string): PaperBrowser {
  const whenCrashed = new Map<string, (error: Error) => void>()
  let current: Promise<Browser> | undefined
  let isClosed = false

  async function launch(): Promise<Browser> {
    const program = findBrowser(system)
    if (!program) throw new HostFailure({ code: 'noBrowser' })
    const profile = join(userData(), 'paper')
    prepareProfile(profile)
    const browser = await startBrowser(program, profile, hiddenBrowserArguments(), STEP_MS)
    answerOnlyOwnPages(browser.protocol)
    browser.protocol.on('Target.targetCrashed', ({ targetId, status }) =>
      whenCrashed.get(targetId)?.(new Error(`The hidden page has ended: ${status}`)),
    )
    return browser
  }
  function forget(): void {
    current = undefined
  }
  function running(): Promise<Browser> {
    if (isClosed) throw new HostFailure({ code: 'printCancelled' })
    if (current) return current
    current = launch()
    current.then(browser => browser.ended.then(forget), forget)
    return current
  }

  async function attachToNewTab({ protocol }: Browser): Promise<Tab> {
    const { targetId } = await protocol.send('Target.createTarget', { url: 'about:blank' })
    const { sessionId } = await protocol.send('Target.attachToTarget', { targetId, flatten: true })
    return {
      page: protocol.session(sessionId),
      step(command, ms = STEP_MS) {
        // a crashed page leaves its commands unanswered
        const answer = new Promise<Awaited<typeof command>>((resolve, reject) => {
          whenCrashed.set(targetId, reject)
          Promise.resolve(command).then(resolve, reject)
        })
        return within(ms, answer)
      },
      [Symbol.dispose]() {
        whenCrashed.delete(targetId)
        protocol.tell('Target.closeTarget', { targetId })
      },
    }
  }

  return {
    async openTab(address) {
      const browser = await running()
      const tab = await within(STEP_MS, attachToNewTab(browser)).catch(async error => {
        // it hangs, so the next job gets a new one
        await browser.close()
        throw error
      })
      try {
        await tab.step(tab.page.send('Page.navigate', { url: address }))
        return tab
      } catch (error) {
        tab[Symbol.dispose]()
        throw error
      }
    },
    async close() {
      isClosed = true
      // a browser that did not start has nothing to close
      const browser = await current?.catch(() => undefined)
      await browser?.close()
    },
  }
}

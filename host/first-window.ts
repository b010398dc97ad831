import { setTimeout as delay } from 'node:timers/promises'
import { blankPageAddress } from './blank-page.ts'
import type { Browser } from './browser-process.ts'
import type { TargetInfo } from './browser-protocol.ts'
import { BrowserUnreachable, type WindowFrame } from './desktop-host.ts'

/** Each pause is twice as long as the one before. Together they give somebody the time to sign in. */
const usualPauses = { firstMs: 2000, lastMs: 256_000 }

/**
 * Finds the page of the window that the browser was started for. Where a company or an account wants it, a browser first
 * shows something else, beside that window or in its place. After a welcome, `ask` has it open the window again. A sign-in
 * that a policy demands is no such page, and left to the user.
 */
export async function findFirstWindow(
  { protocol, ended }: Browser,
  frame: WindowFrame,
  ask: (givenUp: AbortSignal) => Promise<void>,
  { firstMs, lastMs } = usualPauses,
): Promise<string> {
  const { promise, resolve, reject } = Promise.withResolvers<string>()
  const address = blankPageAddress(frame)
  const check = ({ type, url, targetId }: TargetInfo) => {
    if (type === 'page' && url === address) resolve(targetId)
  }
  const searching = new AbortController()

  async function search(): Promise<void> {
    for (let pauseMs = firstMs; pauseMs <= lastMs; pauseMs *= 2) {
      const { targetInfos } = await protocol.send('Target.getTargets')
      targetInfos.forEach(check)
      if (pauseMs > firstMs && targetInfos.some(({ type }) => type === 'page'))
        await ask(searching.signal).catch(() => undefined) // and later again
      await delay(pauseMs, undefined, { signal: searching.signal })
    }
  }
  protocol.on('Target.targetCreated', ({ targetInfo }) => check(targetInfo))
  protocol.on('Target.targetInfoChanged', ({ targetInfo }) => check(targetInfo))
  const giveUp = () => reject(new BrowserUnreachable('occupied'))
  // who can't sign in closes the browser, and the search fails with it
  void ended.then(giveUp)
  search().then(giveUp, () => undefined)
  return promise.finally(() => searching.abort())
}

import { attachToPage, blankPageAddress, styleBlankPage } from './blank-page.ts'
import type { Browser } from './browser-process.ts'
import type { TargetInfo } from './browser-protocol.ts'
import type { WindowFrame } from './desktop-host.ts'
import { blankPageShown } from './page-loads.ts'
import type { ProtocolSession } from './protocol-client.ts'

/** A window of a browser, ready for its page. */
export interface BlankWindow {
  readonly browser: Browser
  readonly targetId: string
  readonly page: ProtocolSession
  readonly isClosed: boolean
  readonly whenClosed: Promise<void>
  close(): Promise<void>
}

export interface WindowRequest extends WindowFrame {
  readonly developerTools?: boolean
}

export interface WindowList {
  /** The last window was closed, and the browser is ending. */
  readonly isOver: boolean
  open(request: WindowRequest): Promise<BlankWindow>
}

/** Has the browser open one more window on the frame's blank page. */
type RequestWindow = (frame: WindowFrame, givenUp: AbortSignal) => Promise<void>

const patienceMs = 60_000

/** The window that the browser was started for. */
interface FirstWindow {
  readonly frame: WindowFrame
  readonly targetId: string
}

/** Hands out the windows of one browser, first the one that it was started for, and closes all others. */
export function listWindows(browser: Browser, first: FirstWindow, request: RequestWindow): WindowList {
  const { protocol } = browser
  /** Each open window, with what to call when it is gone. */
  const windows = new Map<string, () => void>()
  const awaited = new Set<{ address: string; arrive: (targetId: string) => void }>()
  let isFirstTaken = false
  let isOver = false
  let allowsTools = false

  function receive({ type, url, targetId }: TargetInfo): void {
    if (url.startsWith('devtools:') ? allowsTools : type !== 'page') return
    const asked = [...awaited].find(({ address }) => address === url)
    if (!asked) return void protocol.tell('Target.closeTarget', { targetId })
    awaited.delete(asked)
    asked.arrive(targetId)
  }
  protocol.on('Target.targetCreated', ({ targetInfo }) => receive(targetInfo))
  // such as a welcome that the browser has opened beside it; one that has ended shows no more
  protocol.send('Target.getTargets').then(
    ({ targetInfos }) => targetInfos.filter(({ targetId }) => targetId !== first.targetId).forEach(receive),
    () => undefined,
  )
  protocol.on('Target.targetDestroyed', ({ targetId }) => {
    const onGone = windows.get(targetId)
    if (!onGone) return
    // on some platforms the browser outlives its last window, so close it
    if (isLast()) return void closeBrowser()
    windows.delete(targetId)
    onGone()
  })
  void browser.ended.then(() => {
    isOver = true
    for (const onGone of windows.values()) onGone()
  })

  const isLast = () => windows.size === 1 && awaited.size === 0
  function closeBrowser(): Promise<void> {
    isOver = true
    return browser.close()
  }

  async function firstPage(): Promise<string> {
    const { targetInfos } = await protocol.send('Target.getTargets')
    if (targetInfos.some(({ targetId }) => targetId === first.targetId)) return first.targetId
    throw new Error('The window was closed before its page could be shown.')
  }

  async function furtherPage(frame: WindowFrame): Promise<string> {
    const { promise, resolve, reject } = Promise.withResolvers<string>()
    const asked = { address: blankPageAddress(frame), arrive: resolve }
    const waiting = new AbortController()
    const giveUp = (reason: unknown) => {
      // once the window is there, the program that asked for it ends by itself
      if (!awaited.delete(asked)) return
      reject(reason)
      waiting.abort()
      if (windows.size === 0) void closeBrowser()
    }
    awaited.add(asked)
    request(frame, waiting.signal).catch(giveUp)
    void browser.ended.then(() => giveUp(new Error('The browser ended before it showed the window.')))
    const timer = setTimeout(giveUp, patienceMs, new Error('The browser opened no further window.'))
    return promise.finally(() => clearTimeout(timer))
  }

  async function open(frame: WindowRequest): Promise<BlankWindow> {
    allowsTools ||= frame.developerTools === true
    const isFirst = !isFirstTaken
    isFirstTaken = true
    const targetId = await (isFirst ? firstPage() : furtherPage(frame))
    const { promise: whenClosed, resolve } = Promise.withResolvers<void>()
    let isClosed = false
    windows.set(targetId, () => {
      isClosed = true
      resolve()
    })
    const [page] = await Promise.all([attachToPage(protocol, targetId), blankPageShown(protocol, targetId)])
    const isAsStarted = isFirst && blankPageAddress(frame) === blankPageAddress(first.frame)
    if (!isAsStarted) await fitTo(frame, targetId, page)
    return {
      browser,
      targetId,
      page,
      get isClosed() {
        return isClosed
      },
      whenClosed,
      async close() {
        if (isClosed) return
        if (isLast()) await closeBrowser()
        else protocol.tell('Target.closeTarget', { targetId })
        await whenClosed
      },
    }
  }

  async function fitTo(frame: WindowFrame, targetId: string, page: ProtocolSession): Promise<void> {
    const { windowId } = await protocol.send('Browser.getWindowForTarget', { targetId })
    protocol.tell('Browser.setWindowBounds', {
      windowId,
      bounds: { width: frame.width, height: frame.height },
    })
    await styleBlankPage(page, frame)
  }

  return {
    get isOver() {
      return isOver
    },
    open,
  }
}

import type { AnyWindowOptions } from './desktop-host.ts'
import type { MessagePiece, PageRequest, ToHost } from './in-page/bridge-world.ts'
import type { EditCommand } from './in-page/field-menu.ts'
import { BRIDGE_WORLD, type PageScript, WIRE } from './page-scripts.ts'
import type { ProtocolSession } from './protocol-client.ts'

interface Listening extends Pick<AnyWindowOptions, 'onLeave' | 'onNewWindow'> {
  readonly origin: string
  readonly scripts: readonly PageScript[]
  readonly onRequest?: (context: number, request: PageRequest) => void
}

interface PageListener {
  readonly ready: Promise<unknown>
  /** The only context whose messages are accepted: our isolated world in the main frame, on a page of the origin. */
  context(): number | undefined
}

/** Runs our scripts in every document of the window, and handles what they send. */
export function listenToPage(page: ProtocolSession, mainFrame: string, listening: Listening): PageListener {
  let ours: number | undefined
  let pieces: string[] = []

  page.on('Runtime.executionContextsCleared', () => {
    ours = undefined
    pieces = []
  })
  page.on('Runtime.executionContextCreated', ({ context }) => {
    const isOurs = context.name === BRIDGE_WORLD && context.origin === listening.origin
    if (isOurs && context.auxData.frameId === mainFrame) ours = context.id
  })
  page.on('Runtime.bindingCalled', ({ name, payload, executionContextId }) => {
    if (name !== WIRE.toHost || executionContextId !== ours) return
    const message = wholeMessage(payload)
    if (!message) return
    if ('leave' in message) listening.onLeave?.(message.leave)
    else if ('newWindow' in message) listening.onNewWindow?.(message.newWindow)
    else if ('edit' in message) edit(message.edit)
    else listening.onRequest?.(executionContextId, message)
  })

  /** Undefined while pieces of a long message are still to come. */
  function wholeMessage(text: string): ToHost | undefined {
    // only our own scripts call the binding in this context
    const message = JSON.parse(text) as ToHost | MessagePiece
    if (!('piece' in message)) return message
    pieces.push(message.piece)
    return message.isLast ? JSON.parse(pieces.splice(0).join('')) : undefined
  }

  /** Dispatched as a Cut, Copy or Paste key press, so that the field gets the usual events. */
  function edit(key: EditCommand): void {
    page.tell('Input.dispatchKeyEvent', { type: 'rawKeyDown', key, commands: [key] })
    page.tell('Input.dispatchKeyEvent', { type: 'keyUp', key })
  }

  const ready = Promise.all([
    page.send('Runtime.enable'),
    page.send('Runtime.addBinding', { name: WIRE.toHost, executionContextName: BRIDGE_WORLD }),
    ...listening.scripts.map(script => page.send('Page.addScriptToEvaluateOnNewDocument', script)),
  ])
  return { ready, context: () => ours }
}

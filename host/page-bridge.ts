import type { WindowOptions } from './desktop-host.ts'
import type { BridgeNames, FromHost, MessagePiece, ToHost } from './in-page/bridge-world.ts'
import type { EditCommand } from './in-page/field-menu.ts'
import { BRIDGE_WORLD, pageScripts } from './page-scripts.ts'
import type { ProtocolSession } from './protocol-client.ts'

export interface PageBridge {
  readonly ready: Promise<unknown>
  push(channel: string, payload: unknown): void
}

const wire = { handover: 'kolven-handover', toHost: 'kolvenToHost', fromHost: 'kolvenFromHost' }

/** Runs the bridge script in an isolated world of the page, and handles its requests. */
export function bridgePage(page: ProtocolSession, mainFrame: string, options: WindowOptions): PageBridge {
  const names: BridgeNames = { origin: new URL(options.address).origin, ...wire }
  /** The only context whose requests are accepted: the bridge's world in our page's main frame. */
  let bridge: number | undefined
  let pieces: string[] = []

  page.on('Runtime.executionContextsCleared', () => {
    bridge = undefined
    pieces = []
  })
  page.on('Runtime.executionContextCreated', ({ context }) => {
    const isOurs = context.name === BRIDGE_WORLD && context.origin === names.origin
    if (isOurs && context.auxData.frameId === mainFrame) bridge = context.id
  })
  page.on('Runtime.bindingCalled', ({ name, payload, executionContextId }) => {
    if (name !== names.toHost || executionContextId !== bridge) return
    const message = wholeMessage(payload)
    if (!message) return
    if ('leave' in message) options.onLeave?.(message.leave)
    else if ('edit' in message) edit(message.edit)
    else void answer(executionContextId, message)
  })

  /** Undefined while pieces of a long message are still to come. */
  function wholeMessage(text: string): ToHost | undefined {
    // only our own script calls the binding in this context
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

  async function answer(context: number, request: Extract<ToHost, { id: number }>): Promise<void> {
    const { id, channel, payload } = request
    try {
      send(context, { id, value: await options.answer(channel, payload) })
    } catch (error) {
      send(context, { id, failure: error instanceof Error ? error.message : String(error) })
    }
  }

  /** Fire and forget: it saves a round trip, and the page may be gone. */
  function send(context: number, message: FromHost): void {
    // in an object literal, unlike in JSON, a plain "__proto__" key would set the prototype
    const literal = JSON.stringify(message).replaceAll('"__proto__":', '["__proto__"]:')
    page.tell('Runtime.evaluate', { expression: `${names.fromHost}(${literal})`, contextId: context })
  }

  const ready = Promise.all([
    page.send('Runtime.enable'),
    page.send('Runtime.addBinding', { name: names.toHost, executionContextName: BRIDGE_WORLD }),
    ...pageScripts(names, options).map(script => page.send('Page.addScriptToEvaluateOnNewDocument', script)),
  ])
  return {
    ready,
    push: (channel, payload) => {
      if (bridge !== undefined) send(bridge, { push: channel, payload })
    },
  }
}

import type { WindowOptions } from './desktop-host.ts'
import { type BridgeNames, type FromHost, runBridge, type ToHost } from './in-page/bridge-world.ts'
import { receiveExposedApi } from './in-page/exposed-api.ts'
import { stayOnPage } from './in-page/stay-on-page.ts'
import type { ProtocolSession } from './protocol-client.ts'

export interface PageBridge {
  readonly ready: Promise<unknown>
  push(channel: string, payload: unknown): void
}

const world = 'bridge'
const wire = { handover: 'kolven-handover', toHost: 'kolvenToHost', fromHost: 'kolvenFromHost' }

/** Runs the bridge script beside the page, in a world of its own, and answers what it asks. */
export function bridgePage(page: ProtocolSession, mainFrame: string, options: WindowOptions): PageBridge {
  const names: BridgeNames = { origin: new URL(options.address).origin, ...wire }
  /** The one context whose requests count: the bridge's world in the main frame of our own page. */
  let bridge: number | undefined

  page.on('Runtime.executionContextsCleared', () => {
    bridge = undefined
  })
  page.on('Runtime.executionContextCreated', ({ context }) => {
    const isOurs = context.name === world && context.origin === names.origin
    if (isOurs && context.auxData.frameId === mainFrame) bridge = context.id
  })
  page.on('Runtime.bindingCalled', ({ name, payload, executionContextId }) => {
    if (name !== names.toHost || executionContextId !== bridge) return
    // only our own script calls the binding in this context
    const message = JSON.parse(payload) as ToHost
    if ('leave' in message) options.onLeave?.(message.leave)
    else answer(executionContextId, message)
  })

  async function answer(context: number, request: Extract<ToHost, { id: number }>): Promise<void> {
    const { id, channel, payload } = request
    try {
      send(context, { id, value: await options.answer(channel, payload) })
    } catch (error) {
      send(context, { id, failure: error instanceof Error ? error.message : String(error) })
    }
  }

  /** Nobody waits for the outcome: an answer costs no round trip, and the page that asked may be gone. */
  function send(context: number, message: FromHost): void {
    // in a literal, unlike in JSON, a plain key of this name would set the prototype
    const literal = JSON.stringify(message).replaceAll('"__proto__":', '["__proto__"]:')
    page.tell('Runtime.evaluate', { expression: `${names.fromHost}(${literal})`, contextId: context })
  }

  const script = (source: string, worldName?: string) =>
    page.send('Page.addScriptToEvaluateOnNewDocument', { source, worldName })
  const ready = Promise.all([
    page.send('Runtime.enable'),
    page.send('Runtime.addBinding', { name: names.toHost, executionContextName: world }),
    // in this order: the page's own world listens before the bridge's world speaks
    script(`window.open = () => null; (${receiveExposedApi})(${JSON.stringify(names.handover)})`),
    script(`(${stayOnPage})(${JSON.stringify(names.origin)}, ${JSON.stringify(names.toHost)})`, world),
    script(`(${runBridge})(${JSON.stringify(names)}, hostWindow => {${options.bridgeScript}\n})`, world),
  ])
  return {
    ready,
    push: (channel, payload) => {
      if (bridge !== undefined) send(bridge, { push: channel, payload })
    },
  }
}

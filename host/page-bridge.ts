import type { WindowOptions } from './desktop-host.ts'
import type { FromHost, PageRequest } from './in-page/bridge-world.ts'
import { listenToPage } from './page-messages.ts'
import { pageScripts, WIRE } from './page-scripts.ts'
import type { ProtocolSession } from './protocol-client.ts'

export interface PageBridge {
  readonly ready: Promise<unknown>
  push(channel: string, payload: unknown): void
}

/** Runs the bridge script in an isolated world of the page, and handles its requests. */
export function bridgePage(page: ProtocolSession, mainFrame: string, options: WindowOptions): PageBridge {
  const { origin } = new URL(options.address)
  const scripts = pageScripts(origin, options)
  const listener = listenToPage(page, mainFrame, { ...options, origin, scripts, onRequest: answer })

  async function answer(context: number, { id, channel, payload }: PageRequest): Promise<void> {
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
    page.tell('Runtime.evaluate', { expression: `${WIRE.fromHost}(${literal})`, contextId: context })
  }

  return {
    ready: listener.ready,
    push(channel, payload) {
      const context = listener.context()
      if (context !== undefined) send(context, { push: channel, payload })
    },
  }
}

import { piecesOf } from './answer-pieces.ts'
import type { WindowOptions } from './desktop-host.ts'
import type { FromHost, PageRequest } from './in-page/bridge-world.ts'
import { listenToPage } from './page-messages.ts'
import { pageScripts, WIRE } from './page-scripts.ts'
import type { ProtocolSession } from './protocol-client.ts'

interface PageBridge {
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
      const value = await options.answer(channel, payload)
      if (options.answeredInPieces?.includes(channel)) await sendInPieces(context, id, value)
      else send(context, { id, value })
    } catch (error) {
      send(context, { id, failure: error instanceof Error ? error.message : String(error) })
    }
  }

  /** Each piece waits until the page has the one before it, so no other answer queues behind many. */
  async function sendInPieces(context: number, id: number, value: unknown): Promise<void> {
    for (const piece of piecesOf(value))
      await page.send('Runtime.evaluate', delivery(context, { id, piece: JSON.stringify(piece) }))
    send(context, { id })
  }

  /** Fire and forget: it saves a round trip, and the page may be gone. */
  function send(context: number, message: FromHost): void {
    page.tell('Runtime.evaluate', delivery(context, message))
  }

  return {
    ready: listener.ready,
    push(channel, payload) {
      const context = listener.context()
      if (context !== undefined) send(context, { push: channel, payload })
    },
  }
}

function delivery(contextId: number, message: FromHost) {
  // in an object literal, unlike in JSON, a plain "__proto__" key would set the prototype
  const literal = JSON.stringify(message).replaceAll(/(?<=[{,])"__proto__":/g, '["__proto__"]:')
  return { expression: `${WIRE.fromHost}(${literal})`, contextId }
}

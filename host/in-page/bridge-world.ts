import type { HostWindowFacility } from '../desktop-host.ts'
import type { EditCommand } from './field-menu.ts'
import type { PortMessage } from './port-message.ts'

/** Messages between the bridge's world and the host, as JSON. */
export type ToHost = PageRequest | { leave: string } | { newWindow: string } | { edit: EditCommand }
export type PageRequest = { id: number; channel: string; payload: unknown[] }
/** A part of the JSON text of a long message. */
export type MessagePiece = { piece: string; isLast: boolean }
export type FromHost =
  | { id: number; value?: unknown; failure?: string }
  // the JSON of an `AnswerPiece`, which only the page reads; after the last, the answer ends without a value
  | { id: number; piece: string }
  | { push: string; payload: unknown }

export interface BridgeNames {
  readonly origin: string
  readonly handover: string
  readonly toHost: string
  readonly fromHost: string
}

/**
 * Connects the bridge script to the host and the page. Serialized and run in the bridge's isolated world, so
 * it must not use outer variables.
 */
export function runBridge(names: BridgeNames, script: (hostWindow: HostWindowFacility) => void): void {
  // iframes and pages of other origins get no bridge
  if (window !== window.top || window.origin !== names.origin) return
  // the binding and the host's callback exist only in this isolated world
  const world = window as unknown as Record<string, ((message: FromHost) => void) | undefined>
  const sendToHost = world[names.toHost] as unknown as (text: string) => void
  const waiting = new Map<number, { resolve: (value: unknown) => void; reject: (error: Error) => void }>()
  const streams = new Map<number, WritableStreamDefaultWriter<string>>()
  const listeners = new Map<string, Set<(payload: unknown) => void>>()
  let last = 0

  world[names.fromHost] = message => {
    if ('push' in message) {
      for (const listener of [...(listeners.get(message.push) ?? [])]) listener(message.payload)
      return
    }
    if ('piece' in message) {
      void (streams.get(message.id) ?? answerWithStream(message.id)).write(message.piece)
      return
    }
    const request = waiting.get(message.id)
    waiting.delete(message.id)
    streams.delete(message.id)
    if (message.failure === undefined) request?.resolve(message.value)
    else request?.reject(new Error(message.failure))
  }

  /** The request is answered at its first piece; from then on, its end or its failure is the stream's. */
  function answerWithStream(id: number): WritableStreamDefaultWriter<string> {
    const { readable, writable } = new TransformStream<string, string>()
    const writer = writable.getWriter()
    waiting.get(id)?.resolve(readable)
    waiting.set(id, { resolve: () => void writer.close(), reject: error => void writer.abort(error) })
    streams.set(id, writer)
    return writer
  }

  /** The protocol's encoding of a long table would take the service half a second to undo at once. */
  function sendInPieces(text: string): void {
    const longest = 100_000
    if (text.length <= longest) sendToHost(text)
    else
      for (let from = 0; from < text.length; from += longest) {
        const end = from + longest
        const message: MessagePiece = { piece: text.slice(from, end), isLast: end >= text.length }
        sendToHost(JSON.stringify(message))
      }
  }

  function invoke(channel: string, ...payload: unknown[]): Promise<unknown> {
    return new Promise((resolve, reject) => {
      const id = ++last
      // JSON would turn an absent payload into null
      sendInPieces(JSON.stringify({ id, channel, payload: payload[0] === undefined ? [] : payload }))
      waiting.set(id, { resolve, reject })
    })
  }

  function subscribe(channel: string, listener: (payload: unknown) => void): () => void {
    // wrapped, so that subscribing one listener twice makes two independent subscriptions
    const subscription = (payload: unknown) => listener(payload)
    const all = listeners.get(channel) ?? new Set()
    listeners.set(channel, all.add(subscription))
    return () => void all.delete(subscription)
  }

  function expose(name: string, groups: Readonly<Record<string, object>>): void {
    const { port1: port, port2: portOfPage } = new MessageChannel()
    const subscriptions = new Map<number, () => void>()
    const send = (message: PortMessage, transfer: Transferable[] = []) => port.postMessage(message, transfer)
    // safe cast: the page calls only the members listed below as operations
    const operation = (group: string, member: string) =>
      (groups[group] as Record<string, unknown>)[member] as (...args: unknown[]) => unknown

    async function answer(id: number, group: string, member: string, args: unknown[]): Promise<void> {
      try {
        const value = await operation(group, member)(...args)
        send({ answer: id, value }, value instanceof ReadableStream ? [value] : [])
      } catch (error) {
        send({ answer: id, failure: error instanceof Error ? error.message : String(error) })
      }
    }

    port.onmessage = ({ data: message }: MessageEvent<PortMessage>) => {
      if ('call' in message) void answer(message.call, message.group, message.member, message.args)
      if ('subscribe' in message) {
        const hear = (payload: unknown) => send({ heard: message.subscribe, payload })
        const end = operation(message.group, message.member)(hear)
        if (typeof end === 'function') subscriptions.set(message.subscribe, () => end())
      }
      if ('unsubscribe' in message) {
        subscriptions.get(message.unsubscribe)?.()
        subscriptions.delete(message.unsubscribe)
      }
    }

    const members = Object.entries(groups).flatMap(([group, all]) =>
      Object.entries(all).map(([member, value]) => [
        group,
        member,
        typeof value === 'function' ? undefined : value,
      ]),
    )
    window.dispatchEvent(new MessageEvent(names.handover, { data: { name, members }, ports: [portOfPage] }))
  }

  script({ invoke, subscribe, expose })
}

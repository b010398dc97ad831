/*
 * Builds a frozen object on `window` from a list of names, and turns calls of its functions into
 * messages on a port that one event hands over. Calls and subscriptions take their numbers from
 * one counter; the port's handler looks a returning number up to settle the promise or run the
 * listener. An answer that comes as a stream is joined piece by piece before its promise resolves.
 */
import type { AnswerPiece, PortMessage } from './port-message.ts'

/**
 * Installs the API that the bridge script exposes. Serialized and run in the page's main world before its
 * scripts, so it must not use outer variables.
 */
export function receiveExposedApi(handover: string): void {
  window.addEventListener(handover, receive, { once: true })

  // the bridge's world dispatches the event before any script of the page runs
  function receive(event: Event): void {
    const { data, ports } = event as MessageEvent<{ name: string; members: [string, string, unknown][] }>
    const port = ports[0] as MessagePort
    const waiting = new Map<number, { resolve: (value: unknown) => void; reject: (error: Error) => void }>()
    const listeners = new Map<number, (payload: unknown) => void>()
    let last = 0
    const send = (message: PortMessage) => port.postMessage(message)

    port.onmessage = ({ data: message }: MessageEvent<PortMessage>) => {
      // A payload already under way when its listener unsubscribes finds no entry and is dropped.
      if ('heard' in message) listeners.get(message.heard)?.(message.payload)
      if (!('answer' in message)) return
      const call = waiting.get(message.answer)
      waiting.delete(message.answer)
      if (message.failure !== undefined) call?.reject(new Error(message.failure))
      else call?.resolve(message.value instanceof ReadableStream ? putTogether(message.value) : message.value)
    }

    async function putTogether(pieces: ReadableStream<string>): Promise<unknown> {
      let whole: unknown
      for await (const json of pieces) {
        const piece: AnswerPiece = JSON.parse(json)
        whole = 'more' in piece ? lengthened(whole, piece.path, piece.more) : piece.outline
      }
      return whole
    }

    /** Its casts are safe: the path was taken from this very answer, and leads to what `more` goes on with. */
    function lengthened(part: unknown, [name, ...rest]: string[], more: string | unknown[]): unknown {
      // With `{ rows: [] }`, path `['rows']` and more `[1, 2]`, one step down pushes both onto the
      // list. Each level assigns the result back, because a lengthened text is a new value.
      if (name !== undefined) {
        const fields = part as Record<string, unknown>
        fields[name] = lengthened(fields[name], rest, more)
      } else if (typeof more === 'string') return `${part}${more}`
      else (part as unknown[]).push(...more)
      return part
    }

    function subscribe(group: string, member: string, listener: (payload: unknown) => void): () => void {
      const id = ++last
      listeners.set(id, listener)
      send({ subscribe: id, group, member })
      return () => {
        // A second call finds nothing to delete and sends nothing.
        if (listeners.delete(id)) send({ unsubscribe: id })
      }
    }

    const operation =
      (group: string, member: string) =>
      (...args: unknown[]) => {
        const [listener] = args
        if (typeof listener === 'function') return subscribe(group, member, payload => listener(payload))
        return new Promise((resolve, reject) => {
          const id = ++last
          // Sending comes first: if an argument can't be cloned, this throws, the promise rejects
          // and no entry stays in `waiting`.
          send({ call: id, group, member, args })
          waiting.set(id, { resolve, reject })
        })
      }

    const api: Record<string, Record<string, unknown>> = {}
    for (const [group, member, value] of data.members) {
      api[group] ??= {}
      api[group][member] = value === undefined ? operation(group, member) : value
    }
    // Freezing is shallow, so each group needs its own.
    for (const group of Object.values(api)) Object.freeze(group)
    Object.defineProperty(window, data.name, { value: Object.freeze(api), enumerable: true })
  }
}

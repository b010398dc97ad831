/*
 * Turns a pair of byte streams into commands with promised results, plus events. A command sent
 * through a session gets the next id and waits in a map that all sessions share, until a message
 * with that id settles it. Messages without an id are events, and go to the listeners of their
 * session. Once the incoming stream closes or either stream fails, waiting commands are rejected,
 * and later ones are rejected without being written.
 */
import { EventEmitter } from 'node:events'
import type { Readable, Writable } from 'node:stream'
import type { BrowserCommands, BrowserEvents } from './browser-protocol.ts'

type Name = keyof BrowserCommands
type Params<Command extends Name> = Parameters<BrowserCommands[Command]>
type Result<Command extends Name> = ReturnType<BrowserCommands[Command]>

/** A debugging protocol session with the browser or with one of its pages. */
export interface ProtocolSession {
  send<Command extends Name>(command: Command, ...params: Params<Command>): Promise<Result<Command>>
  /** Fire and forget, such as for a reply to a page that may be gone. */
  tell<Command extends Name>(command: Command, ...params: Params<Command>): void
  on<Event extends keyof BrowserEvents>(event: Event, listener: (params: BrowserEvents[Event]) => void): void
}

export interface ProtocolClient extends ProtocolSession {
  session(sessionId: string): ProtocolSession
}

interface Message {
  id?: number
  method?: string
  params?: unknown
  sessionId?: string
  result?: unknown
  error?: { message: string }
}

interface Waiting {
  command: string
  resolve: (result: unknown) => void
  reject: (error: Error) => void
}

/** Speaks the debugging protocol over the browser's private pipe: NUL-separated JSON messages. */
export function connectProtocol(toBrowser: Writable, fromBrowser: Readable): ProtocolClient {
  const waiting = new Map<number, Waiting>()
  const events = new EventEmitter()
  let lastId = 0
  let ended = false

  function write(method: string, params: unknown, sessionId: string): number {
    // An id is used up even after the end, when nothing is written, so `tell` then does nothing
    // and doesn't throw.
    const id = ++lastId
    if (!ended)
      toBrowser.write(`${JSON.stringify({ id, method, params, ...(sessionId && { sessionId }) })}\0`)
    return id
  }

  function receive(text: string): void {
    // trusted input: it comes from the browser
    const message = JSON.parse(text) as Message
    if (message.id === undefined) {
      // The key must be built just as in `on`: session id, space, event name. Without the session
      // id, pages would get each other's events.
      events.emit(`${message.sessionId ?? ''} ${message.method}`, message.params)
      return
    }
    // Replies to `tell` find no entry here, so their results and errors are dropped.
    const request = waiting.get(message.id)
    waiting.delete(message.id)
    if (message.error) request?.reject(new Error(`${request.command}: ${message.error.message}`))
    else request?.resolve(message.result)
  }

  // Can run twice, for an error and then for the close; the second time the map is already empty.
  function end(): void {
    ended = true
    for (const { command, reject } of waiting.values()) reject(new Error(`${command}: the browser has ended`))
    waiting.clear()
  }

  function session(sessionId: string): ProtocolSession {
    return {
      send: (command, ...[params]) =>
        new Promise((resolve, reject) => {
          if (ended) reject(new Error(`${command}: the browser has ended`))
          // the protocol pairs each command with its result
          else
            waiting.set(write(command, params, sessionId), {
              command,
              resolve: resolve as Waiting['resolve'],
              reject,
            })
        }),
      tell: (command, ...[params]) => void write(command, params, sessionId),
      on: (event, listener) => void events.on(`${sessionId} ${event}`, listener),
    }
  }

  readMessages(fromBrowser, receive)
  fromBrowser.on('close', end)
  // treat a broken pipe like 'close', which rejects all pending commands
  for (const stream of [toBrowser, fromBrowser]) stream.on('error', end)
  return { ...session(''), session }
}

function readMessages(stream: Readable, receive: (text: string) => void): void {
  // The pieces of a message whose closing NUL hasn't arrived yet.
  let parts: Buffer[] = []
  stream.on('data', (chunk: Buffer) => {
    let start = 0
    // One chunk may hold several messages or a fraction of one. After `{"id":1`, a chunk
    // `}\0{"id":2}\0` has its first NUL at 1: the kept piece plus `}` is the first message, and
    // the second starts at 2.
    for (let end = chunk.indexOf(0); end >= 0; end = chunk.indexOf(0, start)) {
      // Bytes are joined before they are decoded, so a character split between two chunks
      // survives.
      const message =
        parts.length > 0 ? Buffer.concat([...parts, chunk.subarray(start, end)]) : chunk.subarray(start, end)
      parts = []
      start = end + 1
      receive(message.toString())
    }
    if (start < chunk.length) parts.push(chunk.subarray(start))
  })
}

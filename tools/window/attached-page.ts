import { eventually, NotYet } from './eventually.ts'

/** The debugging protocol's `objectId` of an element. */
export type ElementId = string

/** The page of a running browser, reached by the browser's debugging port. */
export interface AttachedPage {
  /** Sends a command of the debugging protocol. */
  send<Result = unknown>(command: string, params?: object): Promise<Result>
  on<Params>(event: string, listener: (params: Params) => void): void
  /** Runs a script in the page and returns its value as plain data. */
  evaluate<Value>(script: string): Promise<Value>
  /** Runs a function on an element. It is serialized, so it must not use outer variables. */
  callOn<Rest extends string[], Value>(
    element: ElementId,
    run: (element: Element, ...rest: Rest) => Value,
    ...rest: Rest
  ): Promise<Awaited<Value>>
  close(): void
}

/** Attaches to the page of this address as soon as the browser has loaded it. */
export async function attachToPage(port: number, address: string): Promise<AttachedPage> {
  const page = await connect(await eventually(() => findPage(port, address)))
  await eventually(async () => {
    const [shown, state] = await page.evaluate<string[]>('[location.href, document.readyState]')
    if (!shown?.startsWith(address) || state !== 'complete') throw new NotYet(`${address} is still loading`)
  })
  return page
}

async function findPage(port: number, address: string): Promise<string> {
  const pages = await fetch(`http://127.0.0.1:${port}/json`).then(
    answer => answer.json() as Promise<Target[]>,
    () => [], // the browser isn't up yet
  )
  const page = pages.find(({ type, url }) => type === 'page' && url.startsWith(address))
  if (!page) throw new NotYet(`No page of ${address} came up, but: ${pages.map(({ url }) => url).join(', ')}`)
  return page.webSocketDebuggerUrl
}

async function connect(address: string): Promise<AttachedPage> {
  const socket = new WebSocket(address)
  const waiting = new Map<number, (answer: Answer) => void>()
  const listeners = new Map<string, (params: never) => void>()
  let lastId = 0

  socket.addEventListener('message', ({ data }) => {
    const message: Answer & { id: number; method: string; params: never } = JSON.parse(data)
    waiting.get(message.id)?.(message)
    waiting.delete(message.id)
    listeners.get(message.method)?.(message.params)
  })
  const closed = new Promise<never>((_, reject) =>
    socket.addEventListener('close', () => reject(new Error('The page has closed'))),
  )
  closed.catch(() => undefined) // no unhandled rejection: only pending commands need the error
  await Promise.race([closed, new Promise(resolve => socket.addEventListener('open', resolve))])

  async function send<Result>(command: string, params: object = {}): Promise<Result> {
    const id = ++lastId
    const answered = new Promise<Answer>(resolve => waiting.set(id, resolve))
    socket.send(JSON.stringify({ id, method: command, params }))
    const { result, error } = await Promise.race([answered, closed])
    // mostly because the document was just being replaced
    if (error) throw new NotYet(`${command}: ${error.message}`)
    return result as Result // the protocol pairs each command with its result
  }

  async function resultOf<Value>(command: string, params: object): Promise<Value> {
    const asked = { ...params, awaitPromise: true, returnByValue: true, userGesture: true }
    const { result, exceptionDetails: failure } = await send<Evaluation<Value>>(command, asked)
    if (failure) throw new Error(failure.exception?.description ?? failure.text)
    return result.value
  }
  return {
    send,
    on: (event, listener) => void listeners.set(event, listener),
    evaluate: expression => resultOf('Runtime.evaluate', { expression }),
    callOn: (objectId, run, ...rest) =>
      resultOf('Runtime.callFunctionOn', {
        objectId,
        functionDeclaration: `function (...rest) { return (${run})(this, ...rest) }`,
        arguments: rest.map(value => ({ value })),
      }),
    close: () => socket.close(),
  }
}

interface Evaluation<Value> {
  result: { value: Value }
  exceptionDetails?: { text: string; exception?: { description?: string } }
}

interface Answer {
  result?: unknown
  error?: { message: string }
}

interface Target {
  type: string
  url: string
  webSocketDebuggerUrl: string
}

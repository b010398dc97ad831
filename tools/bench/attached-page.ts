/*
 * Drives one page of a running browser over its debugging socket. The socket's address is polled
 * from the browser's HTTP list of targets, then a single WebSocket carries all requests, and a
 * running number pairs each answer with its request. The returned close ends that socket, not the
 * browser.
 */
import { setTimeout as delay } from 'node:timers/promises'

/** Attaches to the page of a running browser, by its debugging port, and runs scripts in it. */
export async function attachToPage(port: number, address: string) {
  const socket = new WebSocket(await pageSocket(port, address))
  await new Promise(resolve => socket.addEventListener('open', resolve, { once: true }))
  let lastId = 0

  async function evaluate<Value>(expression: string): Promise<Value> {
    const params = { expression, awaitPromise: true, returnByValue: true }
    for (;;) {
      const { result } = await ask('Runtime.evaluate', params)
      // An exception in the page still arrives as a result, with exceptionDetails beside it, so
      // this check must come before the value is read.
      if (result?.exceptionDetails) throw new Error(result.exceptionDetails.exception?.description)
      if (result) return result.result.value
      await delay(5) // the page was just being replaced
    }
  }

  function ask(method: string, params: object) {
    const id = ++lastId
    return new Promise<Answer>(resolve => {
      const listener = ({ data }: MessageEvent) => {
        const answer = JSON.parse(data)
        // Each pending request has a listener of its own on the shared socket, so it passes over
        // the answers to others and removes itself after its own.
        if (answer.id !== id) return
        socket.removeEventListener('message', listener)
        resolve(answer)
      }
      socket.addEventListener('message', listener)
      socket.send(JSON.stringify({ id, method, params }))
    })
  }
  return { evaluate, close: () => socket.close() }
}

async function pageSocket(port: number, address: string): Promise<string> {
  // With a pause of 10 ms after each miss, 1000 attempts give the browser at least ten seconds.
  for (let attempt = 0; attempt < 1000; attempt++) {
    try {
      const pages = (await (await fetch(`http://127.0.0.1:${port}/json`)).json()) as Target[]
      const page = pages.find(({ type, url }) => type === 'page' && url.startsWith(address))
      if (page) return page.webSocketDebuggerUrl
    } catch {
      // the browser isn't up yet
    }
    await delay(10)
  }
  throw new Error(`No page of ${address} came up`)
}

interface Answer {
  result?: { result: { value: never }; exceptionDetails?: { exception?: { description: string } } }
}

interface Target {
  type: string
  url: string
  webSocketDebuggerUrl: string
}

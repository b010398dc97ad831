import { setTimeout as delay } from 'node:timers/promises'

/** Attaches to the page of a running browser, by its debugging port, and runs scripts in it. */
export async function attachToPage(port: number, address: string) {
  const socket = new WebSocket(await pageSocket(port, address))
  await new Promise(resolve => socket.addEventListener('open', resolve, { once: true }))
  let lastId = 0

  async function evaluate<Value>(expression: string): Promise<Value> {
    const id = ++lastId
    const answer = new Promise<string>(resolve => {
      const listener = ({ data }: MessageEvent) => {
        if (JSON.parse(data).id !== id) return
        socket.removeEventListener('message', listener)
        resolve(data)
      }
      socket.addEventListener('message', listener)
    })
    const params = { expression, awaitPromise: true, returnByValue: true }
    socket.send(JSON.stringify({ id, method: 'Runtime.evaluate', params }))
    const { result } = JSON.parse(await answer)
    if (result.exceptionDetails) throw new Error(result.exceptionDetails.exception?.description)
    return result.result.value
  }
  return { evaluate, close: () => socket.close() }
}

async function pageSocket(port: number, address: string): Promise<string> {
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

interface Target {
  type: string
  url: string
  webSocketDebuggerUrl: string
}

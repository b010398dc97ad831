import { request } from 'node:http'
import type { AttachedPage } from './attached-page.ts'

interface PausedRequest {
  readonly requestId: string
  readonly request: {
    readonly url: string
    readonly method: string
    readonly headers: Readonly<Record<string, string>>
    readonly postDataEntries?: readonly { readonly bytes: string }[]
  }
}

/** Stands in for the hosting's proxy: what the page asks of its HTTPS address, a port of the loopback answers. */
export async function passRequestsOn(page: AttachedPage, port: number): Promise<void> {
  page.on<PausedRequest>('Fetch.requestPaused', async ({ requestId, request }) => {
    console.log(request)
    const answer = await send(port, request)
    await page.send('Fetch.fulfillRequest', { requestId, ...answer })
  })
  await page.send('Fetch.enable')
}

function send(port: number, { url, method, headers, postDataEntries = [] }: PausedRequest['request']) {
  const { host, pathname, search } = new URL(url)
  const sent = request({ port, method, path: pathname + search, headers: { ...headers, host } })
  sent.end(Buffer.concat(postDataEntries.map(({ bytes }) => Buffer.from(bytes, 'base64'))))
  return new Promise((resolve, reject) => {
    sent.on('error', reject).on('response', async answer => {
      const responseHeaders = Object.entries(answer.headersDistinct).flatMap(([name, values = []]) =>
        values.map(value => ({ name, value })),
      )
      const body = Buffer.concat(await answer.toArray()).toString('base64')
      resolve({ responseCode: answer.statusCode, responseHeaders, body })
    })
  })
}

/*
 * Answers a page's requests from a plain HTTP server on this machine, whatever host their address
 * names. A paused request is rebuilt, sent to the port and fulfilled with the complete buffered
 * response. If the server can't be reached, the page sees a refused connection.
 */
import { request } from 'node:http'
import type { AttachedPage } from './attached-page.ts'

interface PausedRequest {
  readonly requestId: string
  readonly request: PageRequest
}

interface PageRequest {
  readonly url: string
  readonly method: string
  readonly headers: Readonly<Record<string, string>>
  readonly postDataEntries?: readonly { readonly bytes: string }[]
}

/** Plays the hosting's reverse proxy: forwards the page's requests to a loopback port. */
export async function passRequestsOn(page: AttachedPage, port: number): Promise<void> {
  page.on<PausedRequest>('Fetch.requestPaused', ({ requestId, request }) => {
    answerOf(port, request)
      .then(
        answer => page.send('Fetch.fulfillRequest', { requestId, ...answer }),
        () => page.send('Fetch.failRequest', { requestId, errorReason: 'ConnectionRefused' }),
      )
      .catch(() => undefined) // the page that asked is gone
  })
  // Comes after the handler is registered, or a request paused in between would wait for an answer
  // forever.
  await page.send('Fetch.enable')
}

function answerOf(port: number, { url, method, headers, postDataEntries = [] }: PageRequest) {
  const { host, pathname, search } = new URL(url)
  const sent = request({ port, method, path: pathname + search, headers: { ...headers, host } })
  sent.end(Buffer.concat(postDataEntries.map(({ bytes }) => Buffer.from(bytes, 'base64'))))
  return new Promise<object>((resolve, reject) => {
    sent.on('error', reject).on('response', async answer => {
      // A header sent twice, such as `Set-Cookie`, stays two entries.
      const responseHeaders = Object.entries(answer.headersDistinct).flatMap(([name, values = []]) =>
        values.map(value => ({ name, value })),
      )
      const body = Buffer.concat(await answer.toArray()).toString('base64')
      resolve({ responseCode: answer.statusCode, responseHeaders, body })
    })
  })
}

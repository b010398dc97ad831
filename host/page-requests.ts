import type { Header, PausedRequest } from './browser-protocol.ts'
import type { PageFile, WindowOptions } from './desktop-host.ts'
import type { ProtocolSession } from './protocol-client.ts'

/** Serves the page's same-origin requests, or passes them to its server; blocks every other origin. */
export function answerPageRequests(page: ProtocolSession, options: WindowOptions): Promise<unknown> {
  const { origin } = new URL(options.address)
  const { serve, headers } = options

  async function answer(paused: PausedRequest): Promise<void> {
    const { requestId, request, resourceType } = paused
    const address = new URL(request.url)
    if (address.origin !== origin) {
      // an aborted navigation leaves the page where it is, a blocked one would show an error in its place
      const errorReason = resourceType === 'Document' ? 'Aborted' : 'BlockedByClient'
      page.tell('Fetch.failRequest', { requestId, errorReason })
    } else if (serve) {
      fulfill(requestId, await serve(address.pathname))
    } else {
      await passOn(page, paused, headers)
    }
  }

  function fulfill(requestId: string, file: PageFile = notFound): void {
    page.tell('Fetch.fulfillRequest', {
      requestId,
      responseCode: file === notFound ? 404 : 200,
      responseHeaders: replaceHeaders([{ name: 'Content-Type', value: file.type }], headers),
      body: Buffer.from(file.body).toString('base64'),
    })
  }

  page.on('Fetch.requestPaused', paused => {
    // the page sees a failed request, as it does when a server cannot answer
    const fail = () => page.tell('Fetch.failRequest', { requestId: paused.requestId, errorReason: 'Failed' })
    answer(paused).catch(fail)
  })
  const responses = serve ? [] : [{ urlPattern: `${origin}/*`, requestStage: 'Response' as const }]
  return page.send('Fetch.enable', { patterns: [{ urlPattern: '*' }, ...responses] })
}

/** Lets a request go to its server, and its response to the page with these headers in place of its own. */
export async function passOn(
  page: ProtocolSession,
  paused: PausedRequest,
  headers: Readonly<Record<string, string>>,
): Promise<void> {
  const { requestId, resourceType, responseStatusCode: responseCode, responseHeaders: own = [] } = paused
  if (responseCode === undefined) return page.tell('Fetch.continueRequest', { requestId })
  const response = { requestId, responseCode, responseHeaders: replaceHeaders(own, headers) }
  const isRedirect = responseCode >= 300 && responseCode < 400
  if (resourceType !== 'Document' || isRedirect) return page.tell('Fetch.continueResponse', response)
  // a policy in changed headers only takes effect when the whole response is fulfilled again
  const { body, base64Encoded } = await page.send('Fetch.getResponseBody', { requestId })
  page.tell('Fetch.fulfillRequest', {
    ...response,
    body: base64Encoded ? body : Buffer.from(body).toString('base64'),
  })
}

const notFound: PageFile = { body: Buffer.from('Not found'), type: 'text/plain' }

function replaceHeaders(own: readonly Header[], given: Readonly<Record<string, string>>): Header[] {
  const names = new Set(Object.keys(given).map(name => name.toLowerCase()))
  return [
    ...own.filter(({ name }) => !names.has(name.toLowerCase())),
    ...Object.entries(given).map(([name, value]) => ({ name, value })),
  ]
}

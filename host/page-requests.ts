import type { Header, PausedRequest } from './browser-protocol.ts'
import type { WindowOptions } from './desktop-host.ts'
import type { ProtocolSession } from './protocol-client.ts'

/** Answers what the page loads from its own origin, and refuses every other origin. */
export function answerPageRequests(page: ProtocolSession, options: WindowOptions): Promise<unknown> {
  const { origin } = new URL(options.address)
  const { serve, headers } = options

  async function answer(paused: PausedRequest): Promise<void> {
    const { requestId, request, resourceType, responseStatusCode, responseHeaders } = paused
    const address = new URL(request.url)
    if (address.origin !== origin) {
      // an aborted navigation leaves the page where it is, a blocked one would show an error in its place
      const errorReason = resourceType === 'Document' ? 'Aborted' : 'BlockedByClient'
      return page.tell('Fetch.failRequest', { requestId, errorReason })
    }
    if (responseStatusCode !== undefined)
      return page.tell('Fetch.continueResponse', {
        requestId,
        responseCode: responseStatusCode,
        responseHeaders: replaceHeaders(responseHeaders ?? [], headers),
      })
    if (!serve) return page.tell('Fetch.continueRequest', { requestId })
    const file = await serve(address.pathname)
    page.tell('Fetch.fulfillRequest', {
      requestId,
      responseCode: file ? 200 : 404,
      responseHeaders: replaceHeaders([{ name: 'Content-Type', value: file?.type ?? 'text/plain' }], headers),
      body: Buffer.from(file?.body ?? 'Not found').toString('base64'),
    })
  }

  page.on('Fetch.requestPaused', paused => {
    answer(paused).catch(() =>
      // the page sees that the file could not be read
      page.tell('Fetch.failRequest', { requestId: paused.requestId, errorReason: 'Failed' }),
    )
  })
  const patterns = [
    { urlPattern: '*' },
    ...(serve ? [] : [{ urlPattern: `${origin}/*`, requestStage: 'Response' as const }]),
  ]
  return page.send('Fetch.enable', { patterns })
}

function replaceHeaders(own: readonly Header[], given: Readonly<Record<string, string>>): Header[] {
  const names = new Set(Object.keys(given).map(name => name.toLowerCase()))
  return [
    ...own.filter(({ name }) => !names.has(name.toLowerCase())),
    ...Object.entries(given).map(([name, value]) => ({ name, value })),
  ]
}

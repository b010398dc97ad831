import type { IncomingMessage, OutgoingHttpHeaders, Server, ServerOptions, ServerResponse } from 'node:http'
import { finished } from 'node:stream'

/**
 * Thousands of requests in one packet would hold the till, so a client that sends one before it has the last answer is
 * disconnected. Browsers, reverse proxies and phones all wait.
 */
export async function createHttpServer(
  options: ServerOptions,
  answer: (request: IncomingMessage, response: ServerResponse) => void,
): Promise<Server> {
  // imported lazily: most shops serve neither browsers nor phones, and the module would cost them 7 MB
  const { createServer } = await import('node:http')
  function serve(request: IncomingMessage, response: ServerResponse): void {
    // without a socket, an earlier request on this connection has no answer yet
    if (response.socket) answer(request, response)
    else request.socket.destroy()
  }
  const server = createServer({ ...options, requireHostHeader: false }, serve)
  server.on('checkExpectation', serve) // unheard, these requests would be answered without us
  return server
}

/**
 * A refusal may be sent before the request's body has been read. A connection that is closed then is reset, and the
 * client may never see the answer: so the answer ends only once the whole request has arrived.
 */
export function sendJson(
  response: ServerResponse,
  status: number,
  json: string,
  headers: OutgoingHttpHeaders = {},
): void {
  response.writeHead(status, {
    ...headers,
    'Content-Type': 'application/json; charset=utf-8',
    'Content-Length': Buffer.byteLength(json),
    'Cache-Control': 'no-store',
  })
  response.write(json)
  finished(response.req.resume(), () => response.end())
}

import { type IncomingMessage, type ServerResponse, request as send } from 'node:http'

/** Does what the proxy of a hosting must do for the shop's process that listens on this port. */
export function passOn(request: IncomingMessage, response: ServerResponse, port: number, path: string): void {
  const { method, headers, socket } = request
  const onward = send({
    host: '127.0.0.1',
    port,
    path,
    method,
    headers: { ...headers, 'x-real-ip': socket.remoteAddress },
  })
  onward.on('response', answer => {
    response.writeHead(answer.statusCode ?? 502, answer.headers)
    answer.pipe(response)
  })
  onward.on('error', () => response.destroy())
  request.pipe(onward)
}

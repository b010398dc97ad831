import type { Server as HttpServer } from 'node:http'
import type { Duplex } from 'node:stream'
import { Server } from 'socket.io'

/** Tells the connected devices that events wait. */
export class WakeUps {
  readonly #sockets = new Set<Duplex>()
  readonly #server: Server

  constructor(http: HttpServer, isSession: (token: unknown) => boolean) {
    this.#server = new Server(http, { transports: ['websocket'], serveClient: false })
    this.#server.use((socket, next) =>
      isSession(socket.handshake.auth.token) ? next() : next(new Error('SESSION_ENDED')),
    )
    http.on('upgrade', (_request, socket: Duplex) => {
      this.#sockets.add(socket)
      socket.once('close', () => this.#sockets.delete(socket))
    })
  }

  get connected(): number {
    return this.#server.of('/').sockets.size
  }

  send(): void {
    this.#server.emit('order.delivery.available')
  }

  /** As a network does it, so that the devices connect again by themselves. */
  drop(): void {
    for (const socket of this.#sockets) socket.destroy()
  }
}

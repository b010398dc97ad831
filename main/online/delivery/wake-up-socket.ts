import type { Socket } from 'socket.io-client'

const MAX_HANDSHAKE_MS = 10_000

interface Listeners {
  /** The server can be reached again. */
  onConnected(): void
  onOrdersAvailable(): void
}

/** The connection over which the server says that orders wait. It connects again by itself. */
export class WakeUpSocket {
  readonly #listeners: Listeners
  #socket: Socket | undefined
  #token: string | undefined

  constructor(listeners: Listeners) {
    this.#listeners = listeners
  }

  /** Does nothing while it listens with this token already. */
  async listen(serverUrl: string, token: string): Promise<void> {
    if (token === this.#token) return
    this.close()
    this.#token = token
    const { io, NodeWebSocket } = await import('socket.io-client') // Node's HTTP modules come with it
    if (token !== this.#token) return
    /** By itself, the client never closes a connection that hangs before it is open. */
    class Transport extends NodeWebSocket {
      override createSocket(address: string, protocols: string[] | undefined, options: object) {
        return super.createSocket(address, protocols, { ...options, handshakeTimeout: MAX_HANDSHAKE_MS })
      }
    }
    this.#socket = io(serverUrl, {
      auth: { token },
      transports: [Transport],
      reconnectionDelay: 2000,
      reconnectionDelayMax: 30_000,
      forceNew: true,
      autoUnref: true,
    })
    this.#socket.on('connect', () => this.#listeners.onConnected())
    this.#socket.on('order.delivery.available', () => this.#listeners.onOrdersAvailable())
  }

  close(): void {
    this.#socket?.disconnect()
    this.#socket = undefined
    this.#token = undefined
  }
}

import type { Socket } from 'socket.io-client'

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
    // imported here, because Node's HTTP modules come with it
    const { io } = await import('socket.io-client')
    if (token !== this.#token) return
    this.#socket = io(serverUrl, {
      auth: { token },
      transports: ['websocket'],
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

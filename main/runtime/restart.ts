import type { DesktopHost } from '#host/desktop-host.ts'

const DELAY_MS = 600

/** Starts the application again once the request that asks for it has its answer. */
export class Restart {
  readonly #restart: () => unknown
  #timer: NodeJS.Timeout | undefined

  constructor(host: Pick<DesktopHost, 'onQuit' | 'quit' | 'relaunch'>, cloudMode: boolean) {
    // a hosted shop's supervisor starts it again, with the password that this process no longer has
    this.#restart = () => (cloudMode ? host.quit() : host.relaunch())
    host.onQuit(() => this.cancel())
  }

  afterAnswer(): void {
    this.cancel()
    this.#timer = setTimeout(this.#restart, DELAY_MS)
  }

  cancel(): void {
    clearTimeout(this.#timer)
  }
}

import type { ServerResponse } from 'node:http'
import { BROWSER_SESSION_MS } from '#main/access/index.ts'

/** The cookie that holds a browser's session token. */
export class SessionCookie {
  readonly #name: string
  readonly #path: string
  readonly #pattern: RegExp

  constructor(path: string) {
    // browsers accept the stricter prefix for the whole host only
    this.#name = path === '/' ? '__Host-kolven_session' : '__Secure-kolven_session'
    this.#path = path
    this.#pattern = new RegExp(`(?:^|;\\s*)${this.#name}=([\\w-]{43})\\s*(?:;|$)`)
  }

  read(cookies: string | undefined): string | undefined {
    return this.#pattern.exec(cookies ?? '')?.[1]
  }

  /** Without a token it clears the cookie. Does nothing once the headers are sent. */
  write(response: ServerResponse, token = ''): void {
    if (response.headersSent) return
    const seconds = token ? BROWSER_SESSION_MS / 1000 : 0
    response.setHeader(
      'Set-Cookie',
      `${this.#name}=${token}; Path=${this.#path}; HttpOnly; Secure; SameSite=Strict; Max-Age=${seconds}`,
    )
  }
}

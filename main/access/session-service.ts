import {
  currentWebRequest,
  type Db,
  nowMs,
  recordDiagnostic,
  type Tx,
  type WebRequestContext,
} from '#main/runtime/index.ts'
import { SessionRepository } from './session-repository.ts'
import { hashToken, newToken } from './session-token.ts'
import type { SessionTokenStore } from './session-token-store.ts'

const HOUR_MS = 60 * 60 * 1000
export const BROWSER_SESSION_MS = 14 * HOUR_MS
const DESKTOP_SESSION_MS = 30 * 24 * HOUR_MS

/**
 * Maps the calling client to its user. A browser's token is in its cookie, the desktop's in the token store;
 * `#desktop` plays the part of the web request context for the desktop.
 */
export class SessionService {
  readonly #db: Db
  readonly #sessions: SessionRepository
  readonly #store: SessionTokenStore
  readonly #desktop: WebRequestContext

  constructor(db: Db, store: SessionTokenStore) {
    this.#db = db
    this.#sessions = new SessionRepository(db)
    this.#store = store
    this.#desktop = {
      tokenHash: undefined,
      deviceLabel: 'local-desktop',
      setSessionToken: token => (token ? keep(store, token) : store.clear()),
    }
  }

  /** Opens a session; the client gets its token after the commit. */
  create(tx: Tx, userId: string): void {
    const client = this.#client()
    this.revokeCurrent(tx)
    const lifetime = client === this.#desktop ? DESKTOP_SESSION_MS : BROWSER_SESSION_MS
    const token = newToken()
    this.#sessions.create(tx, {
      userId,
      tokenHash: hashToken(token),
      deviceLabel: client.deviceLabel,
      expiresAt: new Date(nowMs() + lifetime).toISOString(),
    })
    tx.afterCommit(() => {
      client.tokenHash = hashToken(token)
      client.setSessionToken(token)
    })
  }

  /** The user of the client's session. Read anew each time, so that a revocation counts at once. */
  getActiveUserId(): string | null {
    const client = this.#client()
    // the desktop's saved token is still to be tried by `restore`
    if (client === this.#desktop && !client.tokenHash) return null
    const userId = client.tokenHash && this.#sessions.findUserId(client.tokenHash)
    if (userId) return userId
    this.clearLocalSession()
    return null
  }

  /** Like `getActiveUserId`, but the desktop first loads its saved token. */
  restore(): string | null {
    const client = this.#client()
    if (client !== this.#desktop) return this.getActiveUserId()
    const token = this.#store.load()
    if (!token) return null
    const tokenHash = hashToken(token)
    client.tokenHash = tokenHash
    const userId = this.getActiveUserId()
    if (userId) this.#db.transaction(tx => this.#sessions.touch(tx, tokenHash))
    return userId
  }

  revokeCurrent(tx: Tx): void {
    const client = this.#client()
    // the desktop's saved token may be out of reach, and its file may outlast this
    if (client === this.#desktop) this.#sessions.revokeForDevice(tx, client.deviceLabel)
    else if (client.tokenHash) this.#sessions.revoke(tx, client.tokenHash)
  }

  revokeForUser(tx: Tx, userId: string): void {
    this.#sessions.revokeForUser(tx, userId)
  }

  /** Clears the calling client's token; it does not revoke the session. */
  clearLocalSession(): void {
    const client = this.#client()
    client.tokenHash = undefined
    client.setSessionToken()
  }

  #client(): WebRequestContext {
    return currentWebRequest() ?? this.#desktop
  }
}

function keep(store: SessionTokenStore, token: string): void {
  if (store.save(token)) return
  recordDiagnostic(
    'warn',
    'auth.session',
    'Secure local session persistence is unavailable; interactive login will be required after restart',
  )
}

/*
 * Keeps the desktop's session token: encrypted in a file if the secure storage is available,
 * otherwise in memory. `createSessionTokenStore` chooses once, but the file store asks again
 * before it encrypts or decrypts, since the storage may become unavailable later. Failures are
 * recorded as diagnostics and reach the caller as false or null.
 */
import { existsSync, readFileSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import type { SecureStorage } from '#host/desktop-host.ts'
import { recordDiagnostic, replaceFile } from '#main/runtime/index.ts'

/** Persists the desktop's session token. Never throws: at worst, the token isn't saved. */
export interface SessionTokenStore {
  /**
   * False if the token couldn't be written. The memory store returns true, although its token is
   * lost on a restart.
   */
  save(token: string): boolean
  load(): string | null
  clear(): void
}

export interface TokenStoreOptions {
  readonly secureStorage?: SecureStorage
  readonly userDataFolder?: string
}

export function createSessionTokenStore(options: TokenStoreOptions): SessionTokenStore {
  const { secureStorage, userDataFolder } = options
  const path = userDataFolder === undefined ? undefined : join(userDataFolder, 'auth-session.bin')
  return path && secureStorage && isAvailable(secureStorage)
    ? new SafeStorageTokenStore(secureStorage, path)
    : new MemoryTokenStore(path)
}

/** Without a keyring. The file of an earlier start goes too: the next one may reach the keyring again. */
class MemoryTokenStore implements SessionTokenStore {
  readonly #path: string | undefined
  #token: string | null = null

  constructor(path: string | undefined) {
    this.#path = path
  }

  save(token: string): boolean {
    // Must come before the assignment, because it resets `#token` as well as removing the file.
    this.clear()
    this.#token = token
    return true
  }

  load(): string | null {
    return this.#token
  }

  clear(): void {
    this.#token = null
    if (this.#path) removeToken(this.#path)
  }
}

class SafeStorageTokenStore implements SessionTokenStore {
  readonly #storage: SecureStorage
  readonly #path: string

  constructor(storage: SecureStorage, path: string) {
    this.#storage = storage
    this.#path = path
  }

  save(token: string): boolean {
    if (isAvailable(this.#storage)) {
      try {
        // If `encrypt` throws, the file still holds the previous token; the `clear` below removes
        // it.
        replaceFile(this.#path, this.#storage.encrypt(token))
        return true
      } catch (failure) {
        warn(failure, 'Could not persist local session')
      }
    }
    this.clear() // the token of an earlier session must not come back in place of this one
    return false
  }

  load(): string | null {
    // While the storage is unavailable the file stays, so a later start can still read it. Only a
    // failed read or decryption removes it.
    if (!isAvailable(this.#storage) || !existsSync(this.#path)) return null
    try {
      return this.#storage.decrypt(readFileSync(this.#path))
    } catch (failure) {
      warn(failure, 'Could not restore local session')
      this.clear()
      return null
    }
  }

  clear(): void {
    removeToken(this.#path)
  }
}

function removeToken(path: string): void {
  try {
    // With `force`, a file that doesn't exist is no error.
    rmSync(path, { force: true })
  } catch (failure) {
    warn(failure, 'Could not clear local session')
  }
}

function isAvailable(storage: SecureStorage): boolean {
  try {
    return storage.isAvailable()
  } catch (failure) {
    warn(failure, 'Could not reach the secure storage')
    return false
  }
}

/**
 * The fallback text serves for an error with an empty message and for a thrown value that isn't an
 * `Error`.
 */
function warn(failure: unknown, otherwise: string): void {
  recordDiagnostic('warn', 'auth.session', (failure instanceof Error && failure.message) || otherwise)
}

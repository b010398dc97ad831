import { randomBytes, randomInt } from 'node:crypto'
import { toAsciiDigits } from '#common/unicode-text.ts'
import type { TrackCodes } from '#contract/remote.ts'
import type { SecureStorage } from '#host/desktop-host.ts'
import { isoNow, nowMs, type StateProtection } from '#main/runtime/index.ts'
import { type PosSyncFile, readPairing, type StoredCode, writePairing } from './pairing-file.ts'
import { isSameSecret } from './same-secret.ts'

const MINUTE_MS = 60_000
const KEPT_AFTER_EXPIRY_MS = 24 * 60 * MINUTE_MS
const MAX_CODES = 20
/** Six digits can be guessed, if one may try for long enough. */
const MAX_WRONG_TRIES = 10

type Redemption =
  { readonly token: string } | { readonly reason: 'EMPTY' | 'NO_TOKEN' | 'INVALID' | 'USED' | 'EXPIRED' }

/**
 * The token of the paired phones, and the codes that a phone exchanges for it. A change counts only once it is on the
 * disk: what it had locked out would otherwise be back after the next start.
 */
export class PosSyncStore {
  readonly #path: string
  readonly #protection: StateProtection
  #pairing: PosSyncFile | undefined
  #isRead = false
  #wrongTries = 0

  constructor(path: string, secureStorage?: SecureStorage) {
    this.#path = path
    this.#protection = { secureStorage, keyPath: `${path}.key` }
  }

  load(): void {
    const pairing = readPairing(this.#path, this.#protection)
    const oldest = nowMs() - KEPT_AFTER_EXPIRY_MS
    this.#pairing = pairing && {
      ...pairing,
      codes: pairing.codes.filter(({ expiresAt }) => Date.parse(expiresAt) > oldest),
    }
    this.#isRead = true
  }

  getToken(): string | null {
    return this.#current()?.token ?? null
  }

  ensureToken(): string {
    return this.#ensured().token
  }

  /** Locks out every phone that is paired. */
  rotateToken(): string {
    const pairing = this.#current()
    return pairing ? this.#save({ ...pairing, token: newToken(), codes: [] }).token : this.ensureToken()
  }

  hasPairedDevice(): boolean {
    this.load()
    return this.#pairing?.pairedAt !== undefined
  }

  /** A phone has shown the token: from now on the port is opened at every start. */
  confirmPairing(): void {
    const pairing = this.#current()
    if (pairing && !pairing.pairedAt) this.#save({ ...pairing, pairedAt: isoNow() })
  }

  getActiveCode(): StoredCode | null {
    const isActive = ({ used, expiresAt }: StoredCode) => !used && Date.parse(expiresAt) > nowMs()
    return this.#current()?.codes.findLast(isActive) ?? null
  }

  /** Retires all earlier codes. */
  generateCode(minutes = 10): StoredCode {
    const pairing = this.#ensured()
    const active = this.getActiveCode()?.code
    let code = sixDigits()
    while (code === active) code = sixDigits()
    const issued = {
      code,
      token: pairing.token,
      createdAt: isoNow(),
      expiresAt: new Date(nowMs() + minutes * MINUTE_MS).toISOString(),
      used: false,
    }
    this.#save({ ...pairing, codes: [...retired(pairing.codes), issued].slice(-MAX_CODES) })
    this.#wrongTries = 0
    return issued
  }

  /** Exchanges a code for the phone token. The token itself is accepted as well, and changes nothing. */
  validateCode(typed: string): Redemption {
    const code = toAsciiDigits(typed.trim())
    const pairing = this.#current()
    if (!code) return { reason: 'EMPTY' }
    if (!pairing) return { reason: 'NO_TOKEN' }
    if (isSameSecret(code, pairing.token)) return { token: pairing.token }
    const entry = pairing.codes.findLast(each => isSameSecret(code, each.code))
    if (!entry) return this.#refuse('INVALID', pairing)
    if (entry.used) return this.#refuse('USED', pairing)
    if (Date.parse(entry.expiresAt) < nowMs()) return this.#refuse('EXPIRED', pairing)
    const codes = pairing.codes.map(each => (each === entry ? { ...each, used: true } : each))
    this.#save({ ...pairing, codes, pairedAt: isoNow() })
    return { token: entry.token }
  }

  getDemoMode(): boolean {
    return this.#current()?.demoMode ?? false
  }

  setDemoMode(demoMode: boolean): boolean {
    this.#save({ ...this.#ensured(), demoMode })
    return demoMode
  }

  ensurePosTrackCodes(): TrackCodes {
    const { posTrackCodes: stored } = this.#ensured()
    if (!stored || ![stored.retail, stored.cafe].every(code => /^\d{6}$/.test(code)))
      return this.rotatePosTrackCodes()
    return { retail: stored.retail, cafe: stored.cafe }
  }

  rotatePosTrackCodes(): TrackCodes {
    const retail = sixDigits()
    let cafe = sixDigits()
    while (cafe === retail) cafe = sixDigits()
    this.#save({ ...this.#ensured(), posTrackCodes: { retail, cafe, createdAt: isoNow() } })
    return { retail, cafe }
  }

  verifyPosCode(typed: string): keyof TrackCodes | null {
    const stored = this.#current()?.posTrackCodes
    const code = typed.trim().toLowerCase()
    const isFor = (track: keyof TrackCodes) => stored && isSameSecret(code, stored[track].toLowerCase())
    return isFor('retail') ? 'retail' : isFor('cafe') ? 'cafe' : null
  }

  /** Read when it is first needed, and again if that failed: the keyring may have been locked. */
  #current(): PosSyncFile | undefined {
    if (!this.#isRead) this.load()
    return this.#pairing
  }

  #ensured(): PosSyncFile {
    return this.#current() ?? this.#save({ token: newToken(), createdAt: isoNow(), codes: [] })
  }

  #save(pairing: PosSyncFile): PosSyncFile {
    writePairing(this.#path, this.#protection, pairing)
    this.#pairing = pairing
    return pairing
  }

  #refuse(reason: 'INVALID' | 'USED' | 'EXPIRED', pairing: PosSyncFile): Redemption {
    if (++this.#wrongTries === MAX_WRONG_TRIES) {
      // retired even if that can't be saved
      this.#pairing = { ...pairing, codes: retired(pairing.codes) }
      this.#save(this.#pairing)
    }
    return { reason }
  }
}

const retired = (codes: readonly StoredCode[]): StoredCode[] => codes.map(code => ({ ...code, used: true }))
const newToken = (): string => randomBytes(32).toString('hex')
const sixDigits = (): string => String(randomInt(100_000, 1_000_000))

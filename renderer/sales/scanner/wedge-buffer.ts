import { isAlnum } from './barcode-char.ts'
import {
  BARCODE_MIN_LENGTH,
  classifyScannedBarcode,
  normalizeScannedBarcode,
  type RejectReason,
} from './scanned-code.ts'

export const WEDGE_DEFAULTS = {
  minLength: BARCODE_MIN_LENGTH,
  /** Ends a burst when the idle timer runs late. */
  staleGapMs: 1000,
  /** No person types faster. */
  maxAvgGapMs: 50,
  /** The silence that ends a burst without Enter or Tab. */
  idleEndMs: 150,
  minLengthWithoutSuffix: 6,
  /** What the scanner sends before each code. */
  prefix: '',
}
export type WedgeSettings = typeof WEDGE_DEFAULTS

type WedgeOutcome =
  | { readonly kind: 'scan' | 'ignored'; readonly value: string }
  | { readonly kind: 'reject'; readonly reason: RejectReason; readonly value: string }

/** The characters of one burst of keys, and how fast they came. */
export class BarcodeWedgeBuffer {
  readonly #settings: WedgeSettings
  #chars: string[] = []
  #firstAt = 0
  #lastAt = 0

  constructor(settings: WedgeSettings) {
    this.#settings = settings
  }

  get length(): number {
    return this.#chars.length
  }

  get alnumCount(): number {
    return this.#chars.filter(isAlnum).length
  }

  startsNewBurst(at: number): boolean {
    return this.length === 0 || at - this.#lastAt > this.#settings.staleGapMs
  }

  push(character: string, at: number): void {
    if (this.startsNewBurst(at)) {
      this.reset()
      this.#firstAt = at
    }
    this.#chars.push(character)
    this.#lastAt = at
  }

  /** With the time of an Enter or Tab: people take longer to reach it than for three letters in one movement. */
  looksLikeBurst(minLength = this.#settings.minLength, suffixAt?: number): boolean {
    const gaps = suffixAt === undefined ? this.length - 1 : this.length
    const avgGapMs = ((suffixAt ?? this.#lastAt) - this.#firstAt) / Math.max(1, gaps)
    return this.length >= minLength && avgGapMs <= this.#settings.maxAvgGapMs
  }

  /** Reads the burst as a code, and empties the buffer. */
  complete(): WedgeOutcome {
    const value = normalizeScannedBarcode(this.#chars.join(''), this.#settings.prefix)
    this.reset()
    if (value.length < this.#settings.minLength) return { kind: 'ignored', value }
    const reason = classifyScannedBarcode(value)
    return reason ? { kind: 'reject', reason, value } : { kind: 'scan', value }
  }

  reset(): void {
    this.#chars = []
  }
}

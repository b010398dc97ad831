import { decimalToScaledBigInt } from '#common/decimal.ts'

const PLACES = 18
const ONE = 10n ** BigInt(PLACES)
/** Floating-point noise from the caller, as in 0.1 + 0.2, doesn't count as a difference. */
const NOISE = ONE / 1_000_000_000n

/**
 * A finite number with decimal arithmetic, so that comparisons are exact:
 * in binary, 4.94 × 15 % is slightly more than 0.011 from 0.73.
 */
export class Amount {
  readonly value: number
  readonly #scaled: bigint

  private constructor(value: number, scaled: bigint) {
    this.value = value
    this.#scaled = scaled
  }

  static of(value: number): Amount {
    return new Amount(value, decimalToScaledBigInt(value, PLACES))
  }

  plus(other: Amount): Amount {
    return new Amount(this.value + other.value, this.#scaled + other.#scaled)
  }

  minus(other: Amount): Amount {
    return new Amount(this.value - other.value, this.#scaled - other.#scaled)
  }

  times(other: Amount): Amount {
    return new Amount(this.value * other.value, (this.#scaled * other.#scaled) / ONE)
  }

  percent(rate: Amount): Amount {
    return new Amount((this.value * rate.value) / 100, (this.#scaled * rate.#scaled) / (100n * ONE))
  }

  exceeds(other: Amount): boolean {
    return this.#scaled > other.#scaled + NOISE
  }

  /** Formatted for the expected value in a validation message. */
  toString(): string {
    return this.value.toFixed(2).replace(/^-(0\.00)$/, '$1')
  }
}

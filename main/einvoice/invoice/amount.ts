import { decimalToScaledBigInt } from '#common/decimal.ts'

const PLACES = 18
const ONE = 10n ** BigInt(PLACES)
/** What a caller's own arithmetic leaves in a number, as in 0.1 + 0.2, is no difference. */
const NOISE = ONE / 1_000_000_000n

/**
 * A finite number that is also reckoned with in decimal, so that comparing is exact:
 * in binary, 4.94 × 15 % lies a hair more than 0.011 from 0.73.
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

  /** As a message shows what was expected. */
  toString(): string {
    return this.value.toFixed(2).replace(/^-(0\.00)$/, '$1')
  }
}

import { recordDiagnostic } from '../diagnostics/index.ts'
import { isDamage } from './damaged-database.ts'
import { extendedCodeOf } from './database-error.ts'

/**
 * Remembers that a read of the open database met damage. Whoever asked may have caught the failure, or be a background job
 * that only logs it.
 */
export class DamageWatch {
  readonly #filePath: string
  #hasSeen = false

  constructor(filePath: string) {
    this.#filePath = filePath
  }

  get hasSeen(): boolean {
    return this.#hasSeen
  }

  readonly note = (failure: unknown): void => {
    if (this.#hasSeen || !isDamage(failure)) return
    this.#hasSeen = true
    recordDiagnostic(
      'error',
      'database',
      `The open database ${this.#filePath} is damaged (SQLite's code ${extendedCodeOf(failure)})`,
    )
  }

  during<Result>(work: () => Result): Result {
    try {
      return work()
    } catch (failure) {
      this.note(failure)
      throw failure
    }
  }

  async over<Result>(work: Promise<Result>): Promise<Result> {
    try {
      return await work
    } catch (failure) {
      this.note(failure)
      throw failure
    }
  }
}

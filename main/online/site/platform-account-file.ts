/*
 * Keeps the platform account of one business in a small JSON file, read anew at each call.
 */
import { readFileSync } from 'node:fs'
import { type PlatformAccount, platformAccountSchema } from '#contract/online.ts'
import { replaceFile } from '#main/runtime/index.ts'

export const ACCOUNT_FILE = 'online-platform-account.json'

export class PlatformAccountFile {
  readonly #path: string

  constructor(path: string) {
    this.#path = path
  }

  /** Null until an account code has been entered. */
  read(): PlatformAccount | null {
    // A missing file, broken JSON and an account that fails the schema all read as null.
    try {
      return platformAccountSchema.parse(JSON.parse(readFileSync(this.#path, 'utf8')))
    } catch {
      return null
    }
  }

  save({ code, customerId }: PlatformAccount): void {
    // An empty customer id is stored as null, the value that isOwner takes for an unknown owner.
    replaceFile(this.#path, JSON.stringify({ code, customerId: customerId || null }, null, 2))
  }
}

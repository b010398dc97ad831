import { existsSync, readFileSync } from 'node:fs'
import { replaceFile } from '../files/replace-file.ts'
import { isoNow } from '../time/clock.ts'

/** A marker file that records whether the last run of the application ended cleanly. */
export class SessionMarker {
  readonly #path: string

  constructor(path: string) {
    this.#path = path
  }

  /** True when a session before this one ended without `markEnd`. */
  previousWasCutOff(): boolean {
    if (!existsSync(this.#path)) return false
    try {
      return JSON.parse(readFileSync(this.#path, 'utf8')).clean !== true
    } catch {
      return false // an unreadable marker tells nothing
    }
  }

  markStart(): void {
    this.#write({ clean: false, startedAt: isoNow() })
  }

  markEnd(): void {
    this.#write({ clean: true, endedAt: isoNow() })
  }

  #write(state: object): void {
    replaceFile(this.#path, JSON.stringify(state))
  }
}

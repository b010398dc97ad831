import { existsSync, renameSync } from 'node:fs'
import { LineFile } from './line-file.ts'

/** A line file that starts anew at its limit. The older files keep its name, ".1" being the most recent. */
export class RotatingFile extends LineFile {
  readonly #limit: number
  readonly #olderFiles: number

  constructor(path: string, limit: number, olderFiles: number) {
    super(path)
    this.#limit = limit
    this.#olderFiles = olderFiles
  }

  /** The current file and all that may lie beside it, newest first. */
  get paths(): string[] {
    return [this.path, ...Array.from({ length: this.#olderFiles }, (_, index) => `${this.path}.${index + 1}`)]
  }

  override append(line: Uint8Array): void {
    if (this.size > 0 && this.size + line.length > this.#limit) this.#rotate()
    super.append(line)
  }

  #rotate(): void {
    this.close()
    const paths = this.paths
    // only up to a free name: while a viewer holds the log on Windows, each try would drop one more old file
    const free = paths.findIndex(path => !existsSync(path))
    for (let older = free < 0 ? paths.length - 1 : free; older > 0; older--) {
      const [from, to] = [paths[older - 1] as string, paths[older] as string]
      renameSync(from, to)
    }
  }
}

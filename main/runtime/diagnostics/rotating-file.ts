import { existsSync, renameSync } from 'node:fs'
import { LineFile } from './line-file.ts'

/** A line file that rotates at its size limit. Older files get a suffix, ".1" being the most recent. */
export class RotatingFile extends LineFile {
  readonly #limit: number
  readonly #olderFiles: number

  constructor(path: string, limit: number, olderFiles: number) {
    super(path)
    this.#limit = limit
    this.#olderFiles = olderFiles
  }

  /** The paths of the current file and of all rotated ones, newest first. */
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
    // shift only up to the first free name: while a viewer locks the log on Windows, each retry would drop a file
    const free = paths.findIndex(path => !existsSync(path))
    for (let older = free < 0 ? paths.length - 1 : free; older > 0; older--) {
      const [from, to] = [paths[older - 1] as string, paths[older] as string]
      renameSync(from, to)
    }
  }
}

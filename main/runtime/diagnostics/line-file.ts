import { closeSync, fstatSync, mkdirSync, openSync, readSync, writeSync } from 'node:fs'
import { dirname } from 'node:path'

const LINE_FEED = 10

/** An append-only file of lines. It stays open, and each line is one write. */
export class LineFile {
  readonly path: string
  #file: number | undefined
  #size = 0

  constructor(path: string) {
    this.path = path
  }

  get size(): number {
    this.open()
    return this.#size
  }

  append(line: Uint8Array): void {
    const file = this.open()
    try {
      if (writeSync(file, line) < line.length) throw new Error('Only a part of the line was written')
      this.#size += line.length
    } catch (failure) {
      this.close() // opening it again ends the torn line
      throw failure
    }
  }

  open(): number {
    if (this.#file !== undefined) return this.#file
    mkdirSync(dirname(this.path), { recursive: true, mode: 0o700 })
    const file = openSync(this.path, 'a+', 0o600)
    this.#file = file
    try {
      this.#size = fstatSync(file).size
      this.#endLastLine(file)
    } catch (failure) {
      this.close()
      throw failure
    }
    return file
  }

  /** The next use opens it again. Windows renames and replaces only closed files. */
  close(): void {
    if (this.#file === undefined) return
    closeSync(this.#file)
    this.#file = undefined
  }

  /** A crash may have left a partial last line: end it before appending. */
  #endLastLine(file: number): void {
    if (this.#size === 0) return
    const last = new Uint8Array(1)
    readSync(file, last, 0, 1, this.#size - 1)
    if (last[0] !== LINE_FEED) this.#size += writeSync(file, '\n')
  }
}

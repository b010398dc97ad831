import { createHash } from 'node:crypto'
import { createReadStream } from 'node:fs'
import { appendFile, mkdir, readFile, rm, writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { fileRefusal, writeWholeFile } from '#main/documents/index.ts'
import { recordError } from '#main/runtime/index.ts'

const MANIFEST = 'manifest.json'
/** Years of invoices have more digests than should be in memory, so they wait in this file for the manifest. */
const DIGESTS = '.digests.tmp'
const DIGESTS_IN_MEMORY = 500

/**
 * The folder of one archive. Each file is read back from the disk for its digest, and the manifest comes last: a
 * folder without one is incomplete. File names are relative, with "/" on every system.
 */
export class ArchiveFolder implements AsyncDisposable {
  readonly path: string
  readonly #subFolders = new Set<string>()
  readonly #digests: string[] = []
  #files = 0

  private constructor(path: string) {
    this.path = path
  }

  static async create(path: string): Promise<ArchiveFolder> {
    const folder = new ArchiveFolder(path)
    await folder.#makeSubFolder('xml')
    // an export of the same minute has the same folder, and its manifest would vouch for files that now change
    await folder.#onDisk(MANIFEST, file => rm(file, { force: true }))
    await folder.#onDisk(DIGESTS, file => writeFile(file, ''))
    return folder
  }

  async write(name: string, content: Uint8Array): Promise<void> {
    await this.#makeSubFolder(dirname(name))
    await this.#onDisk(name, file => writeFile(file, content))
    await this.#noteDigest(name, [await this.#onDisk(name, file => readFile(file))])
  }

  /** The pieces may write other files while they are made. */
  async writeInPieces(name: string, pieces: AsyncIterable<string>): Promise<void> {
    await writeWholeFile(join(this.path, name), pieces)
    await this.#noteDigest(name, this.#readBack(name))
  }

  /** Writes the fields, followed by the digests. Returns the number of files, the manifest included. */
  async writeManifest(fields: object): Promise<number> {
    await this.#storeDigests()
    const digests = this.#readBack(DIGESTS)
    async function* manifest() {
      yield `${JSON.stringify(fields, null, 2).replace(/\n}$/, '')},\n  "sha256": {`
      yield* digests
      yield '\n  }\n}'
    }
    await writeWholeFile(join(this.path, MANIFEST), manifest())
    return this.#files + 1
  }

  async [Symbol.asyncDispose](): Promise<void> {
    await rm(join(this.path, DIGESTS), { force: true }).catch(failure => recordError('zatca', failure))
  }

  async #noteDigest(name: string, bytes: Uint8Array[] | AsyncIterable<Uint8Array>): Promise<void> {
    const digest = createHash('sha256')
    for await (const piece of bytes) digest.update(piece)
    const separator = this.#files++ === 0 ? '' : ','
    this.#digests.push(`${separator}\n    ${JSON.stringify(name)}: "${digest.digest('hex')}"`)
    if (this.#digests.length === DIGESTS_IN_MEMORY) await this.#storeDigests()
  }

  #storeDigests(): Promise<void> {
    return this.#onDisk(DIGESTS, file => appendFile(file, this.#digests.splice(0).join('')))
  }

  async *#readBack(name: string): AsyncGenerator<Uint8Array> {
    const file = join(this.path, name)
    try {
      yield* createReadStream(file)
    } catch (failure) {
      throw fileRefusal(file, failure)
    }
  }

  async #makeSubFolder(name: string): Promise<void> {
    if (this.#subFolders.has(name)) return
    await this.#onDisk(name, folder => mkdir(folder, { recursive: true }))
    this.#subFolders.add(name)
  }

  #onDisk<Result>(name: string, step: (path: string) => Promise<Result>): Promise<Result> {
    const path = join(this.path, name)
    return step(path).catch(failure => Promise.reject(fileRefusal(path, failure)))
  }
}

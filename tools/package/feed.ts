/*
 * Writes the feed of a release: the version, then the name, hash and size of each archive, and
 * last what the caller's signer makes of all the text before it. `signatureBy` makes such a signer
 * from a private key, and `publicHalf` gives the key that its signatures are checked with.
 */
import { createHash, createPublicKey, sign } from 'node:crypto'
import { createReadStream, statSync, writeFileSync } from 'node:fs'
import { basename, dirname, join } from 'node:path'
import { pipeline } from 'node:stream/promises'

/** Writes the "latest.yml" beside the archives. `host/updates/feed-manifest.ts` reads it. */
export async function writeFeed(
  version: string,
  archives: readonly string[],
  signature: (text: string) => string,
) {
  // The builds keep the order of the archives, whichever hash is done first.
  const builds = await Promise.all(archives.map(describe))
  const text = `version: ${version}\nfiles:\n${builds.join('')}`
  writeFileSync(join(dirname(archives[0] ?? ''), 'latest.yml'), `${text}${signature(text)}`)
}

async function describe(file: string): Promise<string> {
  const hash = createHash('sha512')
  // Streaming spares holding a whole archive in memory.
  await pipeline(createReadStream(file), hash)
  return `  - url: ${basename(file)}\n    sha512: ${hash.digest('base64')}\n    size: ${statSync(file).size}\n`
}

/** The last line of a "latest.yml". */
export const signatureBy = (privateKey: string) => (text: string) =>
  `signature: ${sign(null, Buffer.from(text), privateKey).toString('base64')}\n`

/** The key's public half, as `common/deployment.ts` holds it. */
export const publicHalf = (privateKey: string): string =>
  createPublicKey(privateKey).export({ format: 'der', type: 'spki' }).toString('base64')

import { createHash } from 'node:crypto'
import { open } from 'node:fs/promises'
import type { PublishedBuild } from './feed-manifest.ts'

const MAX_MANIFEST_LENGTH = 65_536

export async function readText(address: string): Promise<string> {
  const chunks: Uint8Array[] = []
  for await (const { chunk } of receive(address, MAX_MANIFEST_LENGTH)) chunks.push(chunk)
  return Buffer.concat(chunks).toString()
}

/** Saves an archive; fails unless it is the one that was published. */
export async function download(
  address: string,
  { archive, size, sha512 }: PublishedBuild,
  file: string,
  onProgress: (percent: number) => void,
): Promise<void> {
  const hash = createHash('sha512')
  await using target = await open(file, 'w')
  for await (const { chunk, received } of receive(address, size)) {
    hash.update(chunk)
    await target.writeFile(chunk)
    onProgress((100 * received) / size)
  }
  if (hash.digest('base64') !== sha512)
    throw new Error(`${archive} is damaged, or another file than was published`)
}

/** A redirect is refused: it could lead away from https. `fetch` itself gives up after five silent minutes. */
async function* receive(address: string, longest: number) {
  const response = await fetch(address, { redirect: 'error', headers: { 'cache-control': 'no-cache' } })
  if (!response.ok) throw new Error(`${address} answered with status ${response.status}`)
  let received = 0
  for await (const chunk of response.body ?? []) {
    received += chunk.length
    if (received > longest) throw new Error(`${address} is longer than it should be`)
    yield { chunk, received }
  }
}

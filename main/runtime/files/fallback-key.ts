import { randomBytes } from 'node:crypto'
import { readKeyFile } from './read-key-file.ts'
import { replaceFile } from './replace-file.ts'

const KEY_BYTES = 32

/** Reading makes no new key: a file that is only missing can be put back. */
export const findFallbackKey = (path: string): Buffer | undefined => readKeyFile(path, keyOf)

export function getOrCreateFallbackKey(path: string): Buffer {
  const known = findFallbackKey(path)
  if (known) return known
  const key = randomBytes(KEY_BYTES)
  replaceFile(path, key.toString('hex'))
  return key
}

function keyOf(content: Buffer): Buffer | undefined {
  if (content.every(byte => byte === 0)) return undefined // as a power cut leaves it: no key that protects anything
  if (content.length === KEY_BYTES) return content
  const text = content.toString().trim()
  if (/^[\da-f]{64}$/i.test(text)) return Buffer.from(text, 'hex')
  return content.length > KEY_BYTES ? content.subarray(0, KEY_BYTES) : undefined
}

import { randomBytes } from 'node:crypto'
import { readFileSync, renameSync } from 'node:fs'
import { replaceFile } from '#main/runtime/index.ts'

const KEY_BYTES = 32

/** A key is only made where there is none: a new one would close every text of the old one for good. */
export function getOrCreateFallbackKey(path: string): Buffer {
  const content = readIfThere(path)
  const known = content && keyOf(content)
  if (known) return known
  if (content) renameSync(path, `${path}.unusable-${Date.now()}`)
  const key = randomBytes(KEY_BYTES)
  replaceFile(path, key.toString('hex'))
  return key
}

function keyOf(content: Buffer): Buffer | undefined {
  if (content.length === KEY_BYTES) return content
  const text = content.toString().trim()
  if (/^[\da-f]{64}$/i.test(text)) return Buffer.from(text, 'hex')
  return content.length > KEY_BYTES ? content.subarray(0, KEY_BYTES) : undefined
}

function readIfThere(path: string): Buffer | undefined {
  try {
    return readFileSync(path)
  } catch (failure) {
    if (failure instanceof Error && 'code' in failure && failure.code === 'ENOENT') return undefined
    throw failure
  }
}

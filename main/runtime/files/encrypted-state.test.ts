import {
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  renameSync,
  statSync,
  writeFileSync,
} from 'node:fs'
import { join } from 'node:path'
import { beforeEach, expect, test } from 'vitest'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { decryptFallback, encryptFallback } from './encrypted-state.ts'
import { getOrCreateFallbackKey } from './fallback-key.ts'

let folder: string
beforeEach(() => {
  folder = temporaryFolder()
})

test('a tampered or malformed ciphertext does not decrypt', () => {
  const keyPath = join(folder, 'key')
  const text = encryptFallback('سر', keyPath)
  expect(decryptFallback(text, keyPath)).toBe('سر')
  const [mark, iv, tag = '', encrypted = ''] = text.split(':')
  const flip = (hex: string) => (hex.startsWith('0') ? '1' : '0') + hex.slice(1)
  for (const changed of [
    [mark, iv, flip(tag), encrypted],
    [mark, iv, tag, flip(encrypted)],
    [mark, iv, tag.slice(0, 8), encrypted],
    [mark, iv, tag, encrypted, ''],
    ['other', iv, tag, encrypted],
  ])
    expect(decryptFallback(changed.join(':'), keyPath)).toBeUndefined()

  const key = getOrCreateFallbackKey(keyPath)
  const newKeyPath = join(folder, 'new.key')
  expect(decryptFallback(text, newKeyPath)).toBeUndefined()
  expect(decryptFallback(text, newKeyPath, [Buffer.alloc(32), key])).toBe('سر')
})

const hex = 'aB'.repeat(32)
test.each([
  ['raw bytes', Buffer.alloc(32, 7), Buffer.alloc(32, 7)],
  ['digits and a line end', `${hex}\n`, Buffer.from(hex, 'hex')],
  ['more than a key', Buffer.alloc(40, 7), Buffer.alloc(32, 7)],
])('a key file of %s', (_name, content, key) => {
  const file = join(folder, 'key')
  writeFileSync(file, content)
  expect(getOrCreateFallbackKey(file)).toEqual(key)
})

test.each([
  ['is too short', 'short'],
  ['a power cut filled with zeros', '\0'.repeat(64)],
])('a key file that %s is kept aside', (_damage, content) => {
  const file = join(folder, 'key')
  writeFileSync(file, content)
  const key = getOrCreateFallbackKey(file)
  expect(getOrCreateFallbackKey(file)).toEqual(key)
  const aside = readdirSync(folder).filter(name => name !== 'key')
  expect(aside.map(name => readFileSync(join(folder, name), 'utf8'))).toEqual([content])
})

test('a key file that is missing is not made anew by reading, and one that cannot be read is left alone', () => {
  const file = join(folder, 'key')
  const text = encryptFallback('x', file)
  const moved = join(folder, 'moved')
  renameSync(file, moved)
  expect(decryptFallback(text, file)).toBeUndefined()
  expect(existsSync(file)).toBe(false)
  expect(decryptFallback(text, moved)).toBe('x')

  const blocked = join(folder, 'blocked')
  mkdirSync(blocked) // reading it fails, for root as well
  expect(() => encryptFallback('x', blocked)).toThrow('EISDIR')
  expect(() => decryptFallback('fallback:00:00:00', blocked)).toThrow('EISDIR')
  expect(statSync(blocked).isDirectory()).toBe(true)
})

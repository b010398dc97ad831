/*
 * Checks how the device key is kept on disk: under the machine's keyring where there is one,
 * otherwise encrypted with a key from a file beside it. The tests go from storing and loading
 * through failing keyrings, invalid registrations and damaged texts to the key file itself and the
 * cache that watches the device key. They work on paths in a folder set up anew before each test,
 * and fake keyrings decide which way of encrypting is taken.
 */
import { existsSync, mkdirSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { beforeEach, expect, test } from 'vitest'
import type { SecureStorage } from '#host/desktop-host.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { DeviceKeyFile, getKeyFilePath } from './device-key.ts'
import { watchDeviceKey } from './device-key-watch.ts'
import { decryptFallback, encryptFallback, unprotectText } from './encrypted-state.ts'
import { getOrCreateFallbackKey } from './fallback-key.ts'
import { registerDevice } from './register-device.ts'

let folder: string
let path: string
let keyPath: string
// Nothing here makes the folder "new", so storing a key has to create it.
beforeEach(() => {
  folder = temporaryFolder()
  path = join(folder, 'new', 'device-key.enc')
  keyPath = `${path}.key`
})

const noStorage: SecureStorage = {
  isAvailable: () => false,
  encrypt: () => new Uint8Array(),
  decrypt: () => '',
}
/** A fake keyring: inverts every byte, and marks its own output with a leading 0. */
const keyring: SecureStorage = {
  isAvailable: () => true,
  encrypt: text => Buffer.concat([Buffer.of(0), Buffer.from(text).map(byte => byte ^ 255)]),
  // Inverting twice restores a byte: "k", 0x6b, is stored as 0x94. Data without the leading 0
  // throws.
  decrypt: bytes => {
    if (bytes[0] !== 0) throw new Error('Not from this keyring')
    return Buffer.from(bytes.subarray(1).map(byte => byte ^ 255)).toString()
  },
}
const device = { deviceId: 'd', companyId: 'c', apiKey: 'k' }

test('without a keyring the device key is stored under a key file of its own', () => {
  const file = new DeviceKeyFile(path, noStorage)
  expect(file.loadDeviceKey()).toBeUndefined()
  using _clock = testClock('1970-01-01T00:00:00.000Z')
  // The blanks around the key are trimmed and the unknown field is dropped, as the expected record
  // shows.
  registerDevice(file, { ...device, apiKey: ' k ', more: 1 })
  const registered = { ...device, registeredAt: '1970-01-01T00:00:00.000Z' }
  expect(file.loadDeviceKey()).toEqual(registered)
  // The mark, 12 bytes of IV, 16 bytes of tag and the encrypted text, all but the mark in hex.
  expect(readFileSync(path, 'utf8')).toMatch(/^fallback:[\da-f]{24}:[\da-f]{32}:([\da-f]{2})+$/)
  expect(readFileSync(keyPath, 'utf8')).toMatch(/^[\da-f]{64}$/)
  // The mask leaves only the permission bits; 0o600 lets just the owner read and write.
  expect([path, keyPath].map(each => statSync(each).mode & 0o777)).toEqual([0o600, 0o600])

  const withKeyring = new DeviceKeyFile(path, keyring)
  expect(withKeyring.loadDeviceKey()).toEqual(registered)
  withKeyring.saveDeviceKey(device)
  expect(withKeyring.loadDeviceKey()).toEqual(device)
  expect(file.loadDeviceKey()).toBeUndefined()

  file.deleteDeviceKey()
  file.deleteDeviceKey()
  expect([path, keyPath].map(each => existsSync(each))).toEqual([false, true])
})

test('while the master key cannot be read, what it encrypted is neither treated as lost nor replaced', () => {
  const failing: SecureStorage = {
    ...noStorage,
    // Throwing differs from answering false: whether the keyring can be used stays unknown, so a
    // save must fail and not fall back to the key file.
    isAvailable() {
      throw new Error('The master key cannot be read')
    },
  }
  new DeviceKeyFile(path, keyring).saveDeviceKey(device)
  const stored = readFileSync(path)
  expect(() => unprotectText(stored, { secureStorage: failing, keyPath })).toThrow('master key')
  expect(() => unprotectText(stored, { secureStorage: noStorage, keyPath })).toThrow('unavailable')
  expect(() => new DeviceKeyFile(path, failing).saveDeviceKey(device)).toThrow('master key')
  expect(new DeviceKeyFile(path, failing).loadDeviceKey()).toBeUndefined()
  expect(readFileSync(path)).toEqual(stored)

  const withoutMasterKey = Buffer.from(encryptFallback('سر', keyPath))
  expect(unprotectText(withoutMasterKey, { secureStorage: failing, keyPath })).toBe('سر')
})

test('invalid registration data is refused', () => {
  const file = new DeviceKeyFile(path, noStorage)
  for (const issued of [null, { ...device, companyId: ' ' }, { ...device, apiKey: 'a\nb' }])
    expect(() => registerDevice(file, issued)).toThrow()
  expect(existsSync(path)).toBe(false)
  file.saveDeviceKey({ ...device, companyId: '' })
  expect(file.loadDeviceKey()).toBeUndefined()
})

test('a tampered or malformed ciphertext does not decrypt', () => {
  const text = encryptFallback('سر', keyPath)
  expect(decryptFallback(text, keyPath)).toBe('سر')
  const [mark, iv, tag = '', encrypted = ''] = text.split(':')
  // Changes the first digit to another valid one, "0" to "1" and the rest to "0", so the text
  // stays hex but differs.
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
  // Further keys may be handed in, and a wrong one ahead of the right one doesn't end the search.
  expect(decryptFallback(text, newKeyPath, [Buffer.alloc(32), key])).toBe('سر')
})

/**
 * 64 digits of mixed case, which stand for 32 bytes. Such a file is longer than a raw key, so it
 * has to be recognised as hex before anything is cut to 32 bytes.
 */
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

test('a key file too short to be one is kept aside, and one that cannot be read is left alone', () => {
  const file = join(folder, 'key')
  writeFileSync(file, 'short')
  // Five bytes can't be a key, so the file is renamed and a new key made; the second call must
  // find that one.
  const key = getOrCreateFallbackKey(file)
  expect(getOrCreateFallbackKey(file)).toEqual(key)
  const aside = readdirSync(folder).filter(name => name !== 'key')
  expect(aside.map(name => readFileSync(join(folder, name), 'utf8'))).toEqual(['short'])

  const blocked = join(folder, 'blocked')
  mkdirSync(blocked) // reading it fails, for root as well
  expect(() => encryptFallback('x', blocked)).toThrow('EISDIR')
  // A key file that can't be read is an error, not undefined as for a damaged text.
  expect(() => decryptFallback('fallback:00:00:00', blocked)).toThrow('EISDIR')
  expect(statSync(blocked).isDirectory()).toBe(true)
})

test('the cached device key is read again only when its file changes', async () => {
  let reads = 0
  using clock = testClock()
  const decrypt = (bytes: Uint8Array) => {
    reads++
    return keyring.decrypt(bytes)
  }
  const file = new DeviceKeyFile(path, { ...keyring, decrypt })
  const watched = watchDeviceKey(file)
  expect(watched()).toBeUndefined()
  file.saveDeviceKey(device)
  expect([watched(), watched()]).toEqual([device, device])
  file.saveDeviceKey({ ...device, deviceId: 'e' })
  expect([watched()?.deviceId, watched()?.deviceId, reads]).toEqual(['e', 'e', 2])

  // Without the leading 0 the keyring throws, yet the attempt counts as a read. It is repeated
  // only after the wait, here one millisecond past 30 seconds.
  writeFileSync(path, 'locked')
  expect([watched(), watched(), reads]).toEqual([undefined, undefined, 3])
  await clock.advance(30_001)
  expect([watched(), reads]).toEqual([undefined, 4])
  file.deleteDeviceKey()
  expect([watched(), reads]).toEqual([undefined, 4])
})

test('the environment may name another file', () => {
  expect(getKeyFilePath('/data', { ORBIPOS_DEVICE_KEY_PATH: '/else/where' })).toBe('/else/where')
  expect(getKeyFilePath('/data', { ORBIPOS_DEVICE_KEY_PATH: '' })).toBe(join('/data', 'device-key.enc'))
})

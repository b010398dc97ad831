/*
 * Checks the device key from registration to deletion: storing it with and without a keyring,
 * refusing bad data, and caching it for frequent callers. The first two tests open the same path
 * with different keyrings, to show what one can still read after another has written. The cache
 * test counts decryptions under a test clock.
 */
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { beforeEach, expect, test } from 'vitest'
import { protectText, unprotectText } from '#main/runtime/index.ts'
import { expectPrivate } from '#main/testing/expect-private.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { keyring, lockedKeyring, noStorage } from '#main/testing/test-keyring.ts'
import { DeviceKeyFile, getKeyFilePath } from './device-key.ts'
import { watchDeviceKey } from './device-key-watch.ts'
import { registerDevice } from './register-device.ts'

let path: string
let keyPath: string
beforeEach(() => {
  path = join(temporaryFolder(), 'new', 'device-key.enc')
  keyPath = `${path}.key`
})

const device = { deviceId: 'd', companyId: 'c', apiKey: 'k' }

test('without a keyring the device key is stored under a key file of its own', () => {
  const file = new DeviceKeyFile(path, noStorage)
  expect(file.loadDeviceKey()).toBeUndefined()
  using _clock = testClock('1970-01-01T00:00:00.000Z')
  registerDevice(file, { ...device, apiKey: ' k ', more: 1 })
  const registered = { ...device, registeredAt: '1970-01-01T00:00:00.000Z' }
  expect(file.loadDeviceKey()).toEqual(registered)
  expect(readFileSync(path, 'utf8')).toMatch(/^fallback:[\da-f]{24}:[\da-f]{32}:([\da-f]{2})+$/)
  expect(readFileSync(keyPath, 'utf8')).toMatch(/^[\da-f]{64}$/)
  expectPrivate(path, keyPath)

  // What the key file encrypted stays readable once a keyring turns up. The next save puts the
  // device key under the keyring, and a reader without one then gets undefined.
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
  new DeviceKeyFile(path, keyring).saveDeviceKey(device)
  const stored = readFileSync(path)
  expect(() => unprotectText(stored, { secureStorage: lockedKeyring, keyPath })).toThrow('master key')
  expect(() => unprotectText(stored, { secureStorage: noStorage, keyPath })).toThrow('unavailable')
  // The text is protected before the file is replaced, so a failure here leaves the stored key as
  // it was, to be read once the keyring is unlocked.
  expect(() => new DeviceKeyFile(path, lockedKeyring).saveDeviceKey(device)).toThrow('master key')
  expect(new DeviceKeyFile(path, lockedKeyring).loadDeviceKey()).toBeUndefined()
  expect(readFileSync(path)).toEqual(stored)

  // This text depends on the key file alone, so a locked keyring doesn't keep it from being read.
  const withoutMasterKey = protectText('سر', { secureStorage: noStorage, keyPath })
  expect(unprotectText(withoutMasterKey, { secureStorage: lockedKeyring, keyPath })).toBe('سر')
})

test('invalid registration data is refused', () => {
  const file = new DeviceKeyFile(path, noStorage)
  for (const issued of [null, { ...device, companyId: ' ' }, { ...device, apiKey: 'a\nb' }])
    expect(() => registerDevice(file, issued)).toThrow()
  expect(existsSync(path)).toBe(false)
  // saveDeviceKey doesn't validate; loadDeviceKey checks the schema and answers undefined for the
  // empty company id.
  file.saveDeviceKey({ ...device, companyId: '' })
  expect(file.loadDeviceKey()).toBeUndefined()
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
  // "e" is as long as "d", so the size alone need not show the change; the modification time and
  // inode are compared too.
  file.saveDeviceKey({ ...device, deviceId: 'e' })
  expect([watched()?.deviceId, watched()?.deviceId, reads]).toEqual(['e', 'e', 2])

  writeFileSync(path, Buffer.of(0xff)) // under another master key
  // The failed decryption counts as the third read. The second call finds the file unchanged and
  // the retry interval not over, so it doesn't read.
  expect([watched(), watched(), reads]).toEqual([undefined, undefined, 3])
  await clock.advance(30_001)
  expect([watched(), reads]).toEqual([undefined, 4])
  // Without a file the cache clears the key and loads nothing, so the count stays at 4.
  file.deleteDeviceKey()
  expect([watched(), reads]).toEqual([undefined, 4])
})

test('the environment may name another file', () => {
  expect(getKeyFilePath('/data', { ORBIPOS_DEVICE_KEY_PATH: '/else/where' })).toBe('/else/where')
  expect(getKeyFilePath('/data', { ORBIPOS_DEVICE_KEY_PATH: '' })).toBe(join('/data', 'device-key.enc'))
})

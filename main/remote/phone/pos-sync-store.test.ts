import { readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { unprotectText } from '#main/runtime/index.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { keyring } from '#main/testing/test-keyring.ts'
import { PosSyncStore } from './pos-sync-store.ts'

const TOKEN = 'a1'.repeat(32)
const createdAt = '2027-01-01T00:00:00.000Z'
const newFile = () => join(temporaryFolder(), 'pos-sync.json')

test('a plain file is read, and protected by the next change', () => {
  const path = newFile()
  const posTrackCodes = { retail: '123456', cafe: '12345', createdAt }
  writeFileSync(path, `\n${JSON.stringify({ token: TOKEN, createdAt, pairedAt: createdAt, posTrackCodes })}`)
  const store = new PosSyncStore(path)
  expect([store.ensureToken(), store.hasPairedDevice(), store.getDemoMode()]).toEqual([TOKEN, true, false])
  expect(store.verifyPosCode('12345')).toBe('cafe')
  expect(readFileSync(path, 'utf8')).toContain(TOKEN)

  const codes = store.ensurePosTrackCodes() // one of them was damaged
  expect(Object.values(codes)).toEqual([expect.stringMatching(/^\d{6}$/), expect.stringMatching(/^\d{6}$/)])
  expect(store.ensurePosTrackCodes()).toEqual(codes)
  const stored = unprotectText(readFileSync(path), { keyPath: `${path}.key` }) ?? ''
  expect(readFileSync(path, 'utf8')).toMatch(/^fallback:/)
  expect(JSON.parse(stored)).toMatchObject({ token: TOKEN, createdAt, posTrackCodes: codes })
})

test.each(['', '{', '{"token":""}', 'fallback:00:00:00'])(
  'the damaged file "%s" gets a new token',
  content => {
    const path = newFile()
    writeFileSync(path, content)
    expect(new PosSyncStore(path).getToken()).toBeNull()
    const token = new PosSyncStore(path).ensureToken()
    expect(token).toMatch(/^[\da-f]{64}$/)
    expect(new PosSyncStore(path).getToken()).toBe(token)
  },
)

test('encrypted bytes that begin like JSON are decrypted', () => {
  const path = newFile()
  const storage = {
    ...keyring,
    encrypt: (text: string) => Buffer.concat([Buffer.from('{'), keyring.encrypt(text)]),
    decrypt: (bytes: Uint8Array) => keyring.decrypt(bytes.subarray(1)),
  }
  const token = new PosSyncStore(path, storage).ensureToken()
  expect(new PosSyncStore(path, storage).getToken()).toBe(token)
})

test('the last code alone is valid, at the instant of its expiry too', async () => {
  using clock = testClock()
  const path = newFile()
  const store = new PosSyncStore(path)
  const codes = Array.from({ length: 21 }, () => store.generateCode().code)
  expect(store.validateCode(codes[0] ?? '')).toEqual({ reason: 'INVALID' }) // no longer kept
  expect(store.validateCode(codes[19] ?? '')).toEqual({ reason: 'USED' })
  await clock.advance(10 * 60_000)
  expect(store.getActiveCode()).toBeNull()
  expect(store.validateCode(codes[20] ?? '')).toEqual({ token: store.getToken() })
  await clock.advance(24 * 60 * 60_000)
  expect(new PosSyncStore(path).validateCode(codes[20] ?? '')).toEqual({ reason: 'INVALID' })
})

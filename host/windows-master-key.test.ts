/*
 * Checks how the master key survives restarts, refusals by Windows and a change of user. Each
 * nextStart() builds a new storage over the same folder and the same simulated Windows, so one
 * test can play several runs of the program. Tests queue faults, switch the user or move the
 * clock, then compare the folder's files with what they were before.
 */
import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { keepMasterKeys } from './master-keys.ts'
import { createSecureStorage } from './secure-storage.ts'
import { TestWindows } from './test-windows.ts'

let folder: string
let file: string
let windows: TestWindows
let time: number
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'kolven-master-key-'))
  file = join(folder, 'secure-storage.key')
  windows = new TestWindows()
  time = 0
})
afterEach(() => {
  vi.restoreAllMocks()
  rmSync(folder, { recursive: true })
})

/** A new secure storage, as after a restart. */
const nextStart = () =>
  createSecureStorage(
    keepMasterKeys(
      windows,
      () => folder,
      () => time,
    ),
  )
const files = () => readdirSync(folder).map(name => [name, readFileSync(join(folder, name), 'utf8')])
/**
 * Used after failed starts, where the key files must be unchanged; after a success the whole
 * folder is compared.
 */
const keyFiles = () => files().filter(([name]) => name?.endsWith('.key'))
const refused = () => new Error('The data is invalid.')

test('the key is made once, and is not stored in the clear', () => {
  const secret = nextStart().encrypt('كلمة السر')
  expect(nextStart().decrypt(secret)).toBe('كلمة السر')
  expect(readdirSync(folder)).toEqual(['secure-storage.key'])
  const stored = Buffer.from(readFileSync(file, 'utf8'), 'base64')
  // Unprotecting the stored bytes yields the plain key, which must not occur anywhere within them.
  expect(stored.includes(windows.unprotectForUser(stored))).toBe(false)
})

test('when Windows refuses at two starts, that is an error and the third still has the key', () => {
  const secret = nextStart().encrypt('private key')
  const before = files()
  // One fault for each of the next two starts, so the third reaches the key.
  windows.faults.push(refused(), refused())
  expect(() => nextStart().isAvailable()).toThrow(`The master key in ${file} cannot be read`)
  // Encrypting must fail too: a new key made here would leave the earlier secret unreadable.
  expect(() => nextStart().encrypt('another')).toThrow('The data is invalid.')
  expect(keyFiles()).toEqual(before)
  expect(nextStart().decrypt(secret)).toBe('private key')
  expect(files()).toEqual(before)
})

test("another user's key, an empty file and one that cannot be opened all stay as they are", () => {
  nextStart().isAvailable()
  const before = files()
  windows.user = 'sara'
  expect(() => nextStart().isAvailable()).toThrow('cannot be read')
  expect(keyFiles()).toEqual(before)

  // An empty file still exists, and only a missing one leads to a new key.
  writeFileSync(file, '')
  expect(() => nextStart().isAvailable()).toThrow('cannot be read')
  expect(keyFiles()).toEqual([['secure-storage.key', '']])

  rmSync(file)
  mkdirSync(file) // reading it fails, for root as well
  expect(() => nextStart().isAvailable()).toThrow('cannot be read')
  expect(statSync(file).isDirectory()).toBe(true)
})

test('a new key that cannot be protected is neither stored nor used', () => {
  const log = vi.spyOn(console, 'error').mockReturnValue()
  // This hits the protection of a new key. No secret depends on it yet, so the storage reports
  // itself unavailable instead of throwing.
  windows.faults.push(refused())
  expect(nextStart().isAvailable()).toBe(false)
  expect(files()).toEqual([])
  expect(log).toHaveBeenCalledOnce()
})

test('after a failure the same process retries with backoff until it has the key', () => {
  const secret = nextStart().encrypt('private key')
  windows.faults.push(refused(), refused())
  // Making the key has already called Windows, so the count starts again from zero.
  windows.protections = 0
  const storage = nextStart()
  const triesAt = (moment: number) => {
    time = moment
    expect(() => storage.decrypt(secret)).toThrow('The data is invalid.')
    return windows.protections
  }
  // The try at 0 fails and the next is due after 5 seconds, so 4,999 makes no call and 5,000 makes
  // the second. The wait then doubles to 10 seconds, so 14,999 makes none either. Between tries
  // the earlier failure is thrown again.
  expect([0, 4_999, 5_000, 14_999].map(triesAt)).toEqual([1, 1, 2, 2])
  // The loop assigns the shared clock itself. The third try, at 15,000, succeeds, and the key is
  // then kept, so the later moment adds no call.
  for (time of [15_000, 1_000_000]) expect(storage.decrypt(secret)).toBe('private key')
  expect(windows.protections).toBe(3)
})

test('a lost key is replaced only after a restart has failed too, and is used again once it opens', () => {
  const old = nextStart().encrypt('old')
  // The plain key is saved while the first user can still open it, to be protected for the other
  // user at the end.
  const key = windows.unprotectForUser(Buffer.from(readFileSync(file, 'utf8'), 'base64'))
  windows.user = 'noura, whose password was reset'
  const first = nextStart()
  expect(first.keyTrouble()).toMatchObject({ isLasting: false })
  // One failed start may be transient, so replacing the key is refused until another start has
  // failed as well.
  expect(() => first.renewKey()).toThrow('after a restart')

  const second = nextStart()
  expect(second.keyTrouble()).toMatchObject({
    reason: expect.stringContaining('Key not valid'),
    isLasting: true,
  })
  second.renewKey()
  expect(second.keyTrouble()).toBeUndefined()
  const recent = second.encrypt('recent')
  expect(() => second.decrypt(old)).toThrow()

  const third = nextStart()
  expect(third.decrypt(recent)).toBe('recent')
  // The new key gets a file of its own, and the unreadable one stays in case it opens again.
  expect(readdirSync(folder)).toEqual(['secure-storage-2.key', 'secure-storage.key'])
  // The old key now opens for the present user, so its secrets can be read again although a newer
  // key exists.
  writeFileSync(file, windows.protectForUser(key).toString('base64'))
  expect(nextStart().decrypt(old)).toBe('old')
})

import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { readMasterKey } from './keyring.ts'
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
    () => readMasterKey(windows, folder),
    () => time,
  )
const files = () => readdirSync(folder).map(name => [name, readFileSync(join(folder, name), 'utf8')])

const refused = { status: 1, stdout: '', stderr: 'Key not valid for use in specified state.' }
const timedOut = { status: null, stdout: '', stderr: 'ETIMEDOUT' }
const silent = { status: 0, stdout: '', stderr: '' }
const chatty = { status: 0, stdout: 'Transcript started\r\n', stderr: '' }

test('the key is made once, and is neither stored nor passed as an argument in the clear', () => {
  const secret = nextStart().encrypt('كلمة السر')
  expect(nextStart().decrypt(secret)).toBe('كلمة السر')
  expect(readdirSync(folder)).toEqual(['secure-storage.key'])
  const key = readMasterKey(windows, folder)?.toString('base64')
  expect(JSON.stringify([files(), windows.ran.map(({ args }) => args)])).not.toContain(key)
})

test.each([
  ['refuses', refused],
  ['runs out of time', timedOut],
  ['answers nothing', silent],
  ['answers something else', chatty],
])('when PowerShell %s at two starts, that is an error and the third still has the key', (_, fault) => {
  const secret = nextStart().encrypt('private key')
  const before = files()
  windows.faults.push(fault, fault)
  expect(() => nextStart().isAvailable()).toThrow(`The master key in ${file} cannot be read`)
  expect(() => nextStart().encrypt('another')).toThrow('cannot be read')
  expect(files()).toEqual(before)
  expect(nextStart().decrypt(secret)).toBe('private key')
})

test("another user's key, an empty file and one that cannot be opened all stay as they are", () => {
  nextStart().isAvailable()
  const before = files()
  windows.user = 'sara'
  expect(() => nextStart().isAvailable()).toThrow('cannot be read')
  expect(files()).toEqual(before)

  writeFileSync(file, '')
  expect(() => nextStart().isAvailable()).toThrow('cannot be read')
  expect(files()).toEqual([['secure-storage.key', '']])

  rmSync(file)
  mkdirSync(file) // reading it fails, for root as well
  expect(() => nextStart().isAvailable()).toThrow('cannot be read')
  expect(statSync(file).isDirectory()).toBe(true)
})

test.each([
  ['cannot be protected', timedOut],
  ['cannot be read back', chatty],
])('a new key that %s is neither stored nor used', (_, fault) => {
  const log = vi.spyOn(console, 'error').mockReturnValue()
  windows.faults.push(fault)
  expect(nextStart().isAvailable()).toBe(false)
  expect(files()).toEqual([])
  expect(log).toHaveBeenCalledOnce()
})

test('after a failure the same process retries with backoff until it has the key', () => {
  const secret = nextStart().encrypt('private key')
  windows.faults.push(timedOut, timedOut)
  windows.ran.length = 0
  const storage = nextStart()
  const triesAt = (moment: number) => {
    time = moment
    expect(() => storage.decrypt(secret)).toThrow('ETIMEDOUT')
    return windows.ran.length
  }
  expect([0, 4_999, 5_000, 14_999].map(triesAt)).toEqual([1, 1, 2, 2])
  for (time of [15_000, 1_000_000]) expect(storage.decrypt(secret)).toBe('private key')
  expect(windows.ran).toHaveLength(3)
})

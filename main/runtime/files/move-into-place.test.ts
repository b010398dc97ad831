import { readFileSync, renameSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { beforeEach, expect, test, vi } from 'vitest'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { moveIntoPlace } from './move-into-place.ts'

vi.mock(import('node:fs'), async original => {
  const fs = await original()
  return { ...fs, renameSync: vi.fn(fs.renameSync) }
})
const rename = vi.mocked(renameSync)
const failWith = (code: string) => () => {
  throw Object.assign(new Error(code), { code })
}

let finished: string
let target: string
beforeEach(() => {
  rename.mockReset()
  target = join(temporaryFolder(), 'state.json')
  finished = `${target}.tmp`
  writeFileSync(target, 'old')
  writeFileSync(finished, 'new')
})

test('on Windows, a virus scanner that holds the file for a moment is waited for', () => {
  rename.mockImplementationOnce(failWith('EPERM')).mockImplementationOnce(failWith('EBUSY'))
  moveIntoPlace(finished, target, 'win32')
  expect(readFileSync(target, 'utf8')).toBe('new')
})

test.each([
  ['win32', 'EPERM', 8],
  ['win32', 'ENOSPC', 1],
  ['linux', 'EPERM', 1],
] as const)('on %s, a lasting %s fails after %i tries and leaves the old file', (platform, code, tries) => {
  rename.mockImplementation(failWith(code))
  expect(() => moveIntoPlace(finished, target, platform)).toThrow(code)
  expect(rename).toHaveBeenCalledTimes(tries)
  expect(readFileSync(target, 'utf8')).toBe('old')
})

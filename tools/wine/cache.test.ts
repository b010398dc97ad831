import { spawnSync } from 'node:child_process'
import { mkdirSync, readdirSync, rmSync, utimesSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { describe, expect, test, vi } from 'vitest'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { apart } from './apart.ts'

vi.mock('node:fs', async original => {
  const files = await original<typeof import('node:fs')>()
  return { ...files, rmSync: vi.fn(files.rmSync) }
})
vi.stubEnv('XDG_CACHE_HOME', join(temporaryFolder(), 'with spaces'))
const { CACHE, makeOnce, NoWindows, removeUnused } = await import('./cache.ts')
mkdirSync(CACHE, { recursive: true })

function script(...lines: string[]): string {
  const file = join(temporaryFolder(), 'make.sh')
  writeFileSync(file, ['#!/bin/bash', ...lines].join('\n'), { mode: 0o755 })
  return file
}

const [program = '', ...args] = apart('true')
const mayMount = spawnSync(program, args).status === 0

describe.runIf(mayMount)('a folder that is made once', () => {
  test.each([
    ['this machine', 'exit 3', 1, true],
    ['this machine', 'exit', 1e9, true],
    ['the project', 'exit 1', 1, false],
    ['the project', 'kill -9 $$', 1, false],
  ])('is missing by the fault of %s after "%s", when it needs %i MB', async (_, end, megabytes, excused) => {
    const error = await makeOnce('wine', { maker: script('echo why', end), megabytes }).catch(error => error)
    expect(error.message).toMatch(megabytes === 1 ? 'why' : 'needs 1000000000 MB')
    expect(error instanceof NoWindows).toBe(excused)
  })

  test('begins anew after an interruption, and is then kept', async () => {
    const once = join(temporaryFolder(), 'once')
    const maker = script(`mkdir '${once}' && touch "$1/half" && kill -9 $PPID`, 'touch "$1/whole"')
    await expect(makeOnce('wine', { maker, megabytes: 1 })).rejects.toThrow()
    const folder = await makeOnce('wine', { maker, megabytes: 1 })
    expect(readdirSync(folder)).toEqual(['whole'])
    writeFileSync(join(folder, 'kept'), '')
    expect(readdirSync(await makeOnce('wine', { maker, megabytes: 1 }))).toContain('kept')
  })
})

test('only what nobody used for a week goes, and never stays as half a folder', () => {
  const eightDaysAgo = Date.now() / 1000 - 8 * 24 * 60 * 60
  for (const name of ['run', 'new', 'old']) mkdirSync(join(CACHE, name), { recursive: true })
  for (const name of ['run', 'old']) utimesSync(join(CACHE, name), eightDaysAgo, eightDaysAgo)
  vi.mocked(rmSync).mockImplementationOnce(() => {
    throw new Error('interrupted')
  })
  expect(removeUnused).toThrow('interrupted')
  expect(readdirSync(CACHE)).toEqual(expect.arrayContaining(['run', 'new']))
  expect(readdirSync(CACHE)).not.toContain('old')
})

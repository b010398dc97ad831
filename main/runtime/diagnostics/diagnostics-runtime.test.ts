import { spawnSync } from 'node:child_process'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'

const SESSION = `
import { BackgroundJobs, initializeDiagnosticsRuntime, initializeLogger } from '#main/runtime/index.ts'
const userDataFolder = process.argv[1]
initializeLogger(userDataFolder, true)
const stop = initializeDiagnosticsRuntime({
  userDataFolder,
  version: '1.2.3',
  jobs: new BackgroundJobs(),
  production: false,
  backend: { baseUrl: '', timeoutMs: 1 },
  environment: {},
  readDeviceKey: () => undefined,
})
`

test('the next start reports a crash, but not a clean exit', () => {
  const folder = temporaryFolder()
  const run = (ending: string) => {
    const args = ['--input-type=module', '-e', SESSION + ending, folder]
    const { status, stdout } = spawnSync(process.execPath, args, { encoding: 'utf8' })
    return [status, stdout]
  }
  const journal = join(folder, 'logs', 'diagnostics', 'events.ndjson')
  expect(run('setTimeout(() => { throw new Error("broken") })')).toEqual([1, ''])
  expect(run('await Promise.reject(new Error("refused"))')).toEqual([1, ''])
  expect(run('stop(); stop()')).toEqual([0, ''])
  expect(run('stop()')).toEqual([0, ''])
  const entries = readFileSync(journal, 'utf8')
    .trim()
    .split('\n')
    .map(line => JSON.parse(line))
  expect(entries.map(({ scope }) => scope)).toEqual([
    ...['diagnostics', 'runtime.uncaughtException'],
    ...['runtime.previous-session', 'diagnostics', 'runtime.unhandledRejection'],
    ...['runtime.previous-session', 'diagnostics', 'app'],
    ...['diagnostics', 'app'],
  ])
  const log = readFileSync(join(folder, 'logs', 'kolvenpos.log'), 'utf8')
  expect(log.match(/"Logger initialized"/g)).toHaveLength(4)
  expect(log.match(/"Application stopping"/g)).toHaveLength(2)
})

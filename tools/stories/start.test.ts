/*
 * Starts the application as separate processes and judges them by exit code, log and the files
 * they leave. The tests cover how processes share one data folder, how a device is registered
 * through standard input, and which settings keep a hosted shop from starting. Most go through one
 * helper that returns the running process, whose end or log line is then awaited. Where several
 * processes use the same folder, each step waits for a sign of the one before.
 */
import { readdirSync, readFileSync, readlinkSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { startApplication } from '../window/application.ts'
import { freePort } from '../window/hosted-shop.ts'
import { startLogged } from '../window/logged-process.ts'
import { applicationCommand } from '../window/service-process.ts'
import { shownPath, testsWindows } from '../wine/windows-command.ts'

/**
 * A complete set of settings for a hosted shop. Tests spread it first and put their own values
 * after it, so that theirs win.
 */
const CLOUD = {
  KOLVEN_CLOUD: '1',
  KOLVEN_PORT: '4601',
  KOLVEN_PUBLIC_ORIGIN: 'https://shop.example',
  KOLVEN_TENANT_ID: 'shop',
  KOLVEN_ADMIN_USER: 'owner',
  KOLVEN_ADMIN_PASSWORD: 'twelve-chars-long',
}

const start = (folder: string, args: readonly string[], environment?: Record<string, string>) =>
  startLogged(applicationCommand({ folder, environment }, ...args), environment)

test('a second launch on the same data says so and ends, and the first quits cleanly', async () => {
  const folder = temporaryFolder()
  await using first = await startApplication({ folder })
  // For a desktop launch this is no failure: the code is 0, and the reason goes to the log.
  expect(await start(folder, []).ended).toEqual({
    code: 0,
    output: '',
    log: `KOLVENPOS is already running with the data folder ${shownPath(folder)}.\n`,
  })
  await first.stop()
  // Read only after stop() has finished, since the marker tells how the session ended.
  const marker = readFileSync(join(folder, 'logs', 'diagnostics', 'session.json'), 'utf8')
  expect(JSON.parse(marker)).toMatchObject({ clean: true })
})

// Windows tells it in a dialog, which waits for an answer
test.skipIf(testsWindows)(
  'a data folder that cannot be locked is told like any other failed start',
  async () => {
    // No folder can be created below /proc, so the start fails for any user. The message must name
    // the path but not the internal function.
    const { log } = await start('/proc/shop', []).ended
    expect(log).toContain('KOLVENPOS: تعذر تشغيل التطبيق')
    expect(log).toContain('/proc/shop')
    expect(log).not.toContain('lockFolder')
  },
)

test('only one process serves a hosted shop, and the next one waits until it has shut down', async () => {
  const folder = temporaryFolder()
  // Each process gets a free port of its own, so the data folder is the only thing they compete
  // for.
  const hosted = async () => start(folder, [], { ...CLOUD, KOLVEN_PORT: String(await freePort()) })
  const first = await hosted()
  await first.logged('Cloud tenant ready')
  const second = await hosted()
  // Linux lists a process's open files here as symbolic links, which shows from outside that the
  // second process has reached the lock.
  const openFiles = `/proc/${second.child.pid}/fd`
  const opened = () => readdirSync(openFiles).map(name => readlinkSync(join(openFiles, name)))
  await expect.poll(opened).toContain(join(folder, 'instance.lock'))
  // Sent only once the second has the lock file open; otherwise it might start after the first had
  // gone and never have to wait.
  first.child.kill('SIGTERM')
  await second.logged('Cloud tenant ready')
  expect((await first.ended).code).toBe(0)

  const third = await hosted()
  // This time the holder keeps running, so the wait ends in a failure: code 1, unlike the
  // desktop's 0.
  expect(await third.ended).toEqual({
    code: 1,
    output: '',
    log: `KOLVENPOS is already running with the data folder ${folder}.\n`,
  })
  second.child.kill('SIGKILL') // which leaves no lock behind
  const fourth = await hosted()
  await fourth.logged('Cloud tenant ready')
  fourth.child.kill('SIGTERM')
  expect((await fourth.ended).code).toBe(0)
})

test('a device is registered with what the central server issued for it', async () => {
  const folder = temporaryFolder()
  const register = (issued: string) => {
    const { child, ended } = start(folder, ['--register-device'])
    // Ending the input matters as much as writing it, because it tells the process that the text
    // is complete.
    child.stdin.end(issued)
    return ended
  }
  // The closing brace is missing, so this can't be parsed. The refusal must not repeat the key
  // that the text contains.
  const refused = await register('{"deviceId":"d","apiKey":"SECRET"')
  expect(refused.code).toBe(1)
  expect(refused.log).toContain('holds no JSON')
  expect(refused.log).not.toContain('SECRET')
  expect((await register('{"deviceId":"d","apiKey":"SECRET"}')).log).toContain('companyId')
  // Starts the whole application on the folder to ask for its state. It is shut down before the
  // function returns, which frees the folder for the next registration.
  const isRegistered = async () => {
    const environment = { ORBIPOS_API_URL: 'https://central.example' }
    await using application = await startApplication({ folder, environment })
    return await application.page.evaluate('desktopApi.cloudSync.status().then(({ enabled }) => enabled)')
  }
  // Neither refused attempt may have left a registration behind.
  expect(await isRegistered()).toBe(false)

  expect(await register('{"deviceId":"d","companyId":"c","apiKey":"SECRET"}')).toMatchObject({ code: 0 })
  expect(await isRegistered()).toBe(true)
})

// Each row spoils one setting and names a part of the message that must explain it: port 80, for
// instance, lies below the allowed 1024. Each run has its own folder, so the rows can run side by
// side.
test.concurrent.each([
  ['a port that is none', { KOLVEN_PORT: '80' }, 'KOLVEN_PORT must be 1024..65535'],
  ['an address without https', { KOLVEN_PUBLIC_ORIGIN: 'http://shop.example' }, 'exact HTTPS origin'],
  ['a short first password', { KOLVEN_ADMIN_PASSWORD: 'eleven-char' }, 'requires administrator credentials'],
  ['a name that can never sign in', { KOLVEN_ADMIN_USER: 'the owner' }, 'could never sign in'],
  ['an unknown run mode', { APP_ENV: 'staging' }, 'APP_ENV'],
])('a hosted shop does not start with %s', async (_fault, environment, message) => {
  const { code, log } = await start(temporaryFolder(), [], { ...CLOUD, ...environment }).ended
  expect(code).toBe(1)
  expect(log).toContain(message)
})

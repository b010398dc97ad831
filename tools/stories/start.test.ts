import { spawn } from 'node:child_process'
import { readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { DeviceKeyFile, getKeyFilePath } from '#main/remote/device/device-key.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { SERVICE_SCRIPT } from '../build.ts'

const CLOUD = {
  KOLVEN_CLOUD: '1',
  KOLVEN_PORT: '4601',
  KOLVEN_PUBLIC_ORIGIN: 'https://shop.example',
  KOLVEN_TENANT_ID: 'shop',
  KOLVEN_ADMIN_USER: 'owner',
  KOLVEN_ADMIN_PASSWORD: 'twelve-chars-long',
}

/** Starts the application itself and waits for its end, or for a text that it logs. */
function start(folder: string, args: readonly string[], environment: Record<string, string> = {}) {
  const child = spawn(process.execPath, [SERVICE_SCRIPT, `--user-data-dir=${folder}`, ...args], {
    env: { ...process.env, ...environment },
  })
  let output = ''
  let log = ''
  child.stdout.on('data', text => {
    output += text
  })
  const logged = (text: string) =>
    new Promise<void>(resolve => {
      child.stderr.on('data', part => {
        log += part
        if (log.includes(text)) resolve()
      })
    })
  const ended = new Promise<{ code: number | null; output: string; log: string }>(resolve =>
    child.on('close', code => resolve({ code, output, log })),
  )
  void logged('')
  return { child, ended, logged }
}

test.concurrent.each([
  [
    '--phase0-smoke-test',
    { databaseState: 'connected', secureContextIsolation: true, hostRuntimeInPage: false },
  ],
  ['--phase1-smoke-test', { phase: 1, persistedRestore: true, cashierDenied: true, disabledLogin: true }],
  [
    '--phase20-smoke-test',
    { phase: 20, productCount: 8, purchaseTotal: 1150, saleTotal: 16.5, reportSalesCount: 1 },
  ],
])(
  'the self-check %s passes in the real window, prints one line and leaves the business track alone',
  async (argument, expected) => {
    const folder = temporaryFolder()
    const trackState = join(folder, 'track-state.json')
    writeFileSync(trackState, '{"nextTrack":"cafe"}')
    const { code, output, log } = await start(folder, [argument]).ended
    expect(code, log).toBe(0)
    expect(output.trimEnd().split('\n')).toHaveLength(1)
    expect(JSON.parse(output)).toMatchObject(expected)
    expect(readFileSync(trackState, 'utf8')).toBe('{"nextTrack":"cafe"}')
  },
)

test('the product check passes in the real window, and the bulk import in the shop that it leaves', async () => {
  const folder = temporaryFolder()
  const checked = await start(folder, ['--product-acceptance-smoke-test']).ended
  expect(checked.code, checked.log).toBe(0)
  expect(JSON.parse(checked.output)).toMatchObject({
    testA_manualProductSale: true,
    testD_importCreated: 200,
    testD_importFailed: 0,
  })

  const file = join(folder, 'bulk.csv')
  const rows = Array.from({ length: 300 }, (_, i) => `B${i},Bulk,pc,1,2,${6294000000000 + i}`)
  writeFileSync(file, ['sku,name,unit,purchasePrice,sellingPrice,barcode', ...rows].join('\n'))
  const importBulk = (environment: Record<string, string>) =>
    start(folder, ['--product-acceptance-bulk-only'], environment).ended
  const bulk = { GANTRIX_STORE_BULK_IMPORT_CSV: file, PRODUCT_ACCEPTANCE_IMPORT_ROWS: '300' }
  const imported = await importBulk(bulk)
  expect(imported.code, imported.log).toBe(0)
  expect(JSON.parse(imported.output)).toMatchObject({ testD_bulkImportCount: 300, testD_importCreated: 300 })

  // all of it is there already
  const again = await importBulk(bulk)
  expect(again).toMatchObject({ code: 1, output: '' })
  expect(again.log).toContain('Main-process bulk import failed: created=0 failed=0')
})

test('a second launch on the same data says so and ends, and the first quits cleanly', async () => {
  const folder = temporaryFolder()
  const first = start(folder, [])
  await first.logged('Secure renderer window created')
  expect(await start(folder, []).ended).toEqual({
    code: 0,
    output: '',
    log: 'KOLVENPOS is already running.\n',
  })
  first.child.kill('SIGTERM')
  expect((await first.ended).code).toBe(0)
  const marker = readFileSync(join(folder, 'logs', 'diagnostics', 'session.json'), 'utf8')
  expect(JSON.parse(marker)).toMatchObject({ clean: true })
})

test('a device is registered with what the central server issued for it', async () => {
  const folder = temporaryFolder()
  const register = (issued: string) => {
    const { child, ended } = start(folder, ['--register-device'])
    child.stdin.end(issued)
    return ended
  }
  const file = new DeviceKeyFile(getKeyFilePath(folder, {}))
  const refused = await register('{"deviceId":"d","apiKey":"SECRET"')
  expect(refused.code).toBe(1)
  expect(refused.log).toContain('holds no JSON')
  expect(refused.log).not.toContain('SECRET')
  expect((await register('{"deviceId":"d","apiKey":"SECRET"}')).log).toContain('companyId')
  expect(file.loadDeviceKey()).toBeUndefined()

  expect(await register('{"deviceId":"d","companyId":"c","apiKey":"SECRET"}')).toMatchObject({ code: 0 })
  expect(file.loadDeviceKey()).toMatchObject({ deviceId: 'd', companyId: 'c', apiKey: 'SECRET' })
})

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

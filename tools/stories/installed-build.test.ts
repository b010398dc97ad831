/*
 * Checks the packaged program instead of the sources. One installation and its update feed are
 * delivered before the tests and shared by them, while each test works in its own data folder.
 * Some tests start the launcher with a self-check argument and judge it by exit code, output and
 * log; others open its window, or a copy with a file removed. Since the tests run concurrently,
 * the shared installation has to stay intact until the update test replaces its version.
 */
import { execFileSync } from 'node:child_process'
import { existsSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { basename, dirname, join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { shareFolder } from '#host/instance-lock.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { TAMPERING } from '../package/test-feed.ts'
import { browserWithPort, deliver } from '../package/test-installation.ts'
import { startApplication } from '../window/application.ts'
import { freePort } from '../window/hosted-shop.ts'
import { startLogged } from '../window/logged-process.ts'
import type { Page } from '../window/page.ts'
import { applicationCommand } from '../window/service-process.ts'
import { OWNER } from '../window/small-shop.ts'
import { systemDialogs } from '../window/system-dialogs.ts'
import { testsWindows, windowsCommand } from '../wine/windows-command.ts'

/**
 * Set once in beforeAll, so it can be read inside test bodies but not in the tables of test.each,
 * which are built while the module loads.
 */
let delivered: Awaited<ReturnType<typeof deliver>>
beforeAll(async () => {
  delivered = await deliver(testsWindows ? 'win-x64' : 'linux-x64')
})
afterAll(() => delivered.feed[Symbol.asyncDispose]())

/** Starts the installed build on a machine that has no Node and never saw this project. */
function selfCheck(folder: string, argument: string, environment = {}) {
  const command = [delivered.launcher, `--user-data-dir=${folder}`, argument]
  // damageDatabase writes to this same file name; the two have to change together. Values passed
  // by the caller come last and win.
  const settings = { GANTRIX_STORE_SMOKE_DB: join(folder, 'throwaway.db'), ...environment }
  if (testsWindows) return startLogged(windowsCommand(command, settings)).ended
  // The order of the spreads matters: inherited names are first set to undefined, then the few
  // needed ones are given values. With `nothing` last, PATH and HOME would be wiped out again.
  const nothing = Object.fromEntries(Object.keys(process.env).map(name => [name, undefined]))
  return startLogged(command, { ...nothing, PATH: '/usr/bin:/bin', HOME: folder, ...settings }).ended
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
  'the self-check %s passes in the installed build, prints one line and leaves the business track alone',
  async (argument, expected) => {
    const folder = temporaryFolder()
    // Written beforehand and compared as text at the end, so even a rewrite with the same meaning
    // but other spacing would be noticed.
    const trackState = join(folder, 'track-state.json')
    writeFileSync(trackState, '{"nextTrack":"cafe"}')
    const { code, output, log } = await selfCheck(folder, argument)
    expect(code, log).toBe(0)
    // An empty output would also count as one line here; JSON.parse rejects that case in the next
    // step.
    expect(output.trimEnd().split('\n')).toHaveLength(1)
    expect(JSON.parse(output)).toMatchObject(expected)
    expect(readFileSync(trackState, 'utf8')).toBe('{"nextTrack":"cafe"}')
  },
)

test.concurrent.each([
  'package.json', // these two are missed by the launcher
  'dist/service/start.js',
  'dist/bridge/bridge-script.js',
])('a build whose %s was taken by a virus scanner says which file is gone', async file => {
  // A folder name with Arabic letters and a space also tests how the launcher handles such paths.
  const shop = join(temporaryFolder(), 'محل القهوة')
  execFileSync('cp', ['-al', dirname(delivered.launcher), shop]) // links: each copy would have 200 MB
  // Removes one name of a hard-linked file, so the shared installation keeps its own. Writing into
  // the file instead would change both, and hard links need both folders on one file system.
  rmSync(join(shop, 'versions', '1.0.0', file))
  const start = { folder: temporaryFolder(), launcher: join(shop, basename(delivered.launcher)) }
  const dialogs = systemDialogs(start)
  const { environment } = dialogs
  // Linux shows dialogs only where there is a display
  const { ended } = startLogged(applicationCommand({ ...start, environment }), {
    ...environment,
    DISPLAY: ':none',
  })
  const dialog = await dialogs.next()
  // Windows paths come with backslashes, while the names in the table use forward slashes.
  const text = dialog.args.join(' ').replaceAll('\\', '/')
  // Answered before the end of the process is awaited, since the program may itself be waiting for
  // the dialog. The checks come last, when it has ended.
  dialog.accept()
  await ended
  expect(text).toContain(file)
  expect(text).toContain('مكافحة الفيروسات')
})

/**
 * Returns undefined so that both ways of spoiling a folder fit one table: the result is closed if
 * there is one.
 */
function damageDatabase(folder: string): undefined {
  writeFileSync(join(folder, 'throwaway.db'), 'x'.repeat(10_000))
}

test.concurrent.each([
  ['its database is damaged', damageDatabase],
  ['another till has its data open', shareFolder],
])('a self-check fails when %s', async (_, spoil) => {
  const folder = temporaryFolder()
  const lock = spoil(folder)
  // A failed check leaves standard output empty, so a reader of that output never gets half a
  // result.
  expect(await selfCheck(folder, '--phase0-smoke-test')).toMatchObject({ code: 1, output: '' })
  // The folder has to stay shared until the self-check has ended, otherwise there would be no
  // conflict to find.
  lock?.close()
})

test.concurrent('the product check passes in the installed build, and the bulk import in the shop that it leaves', async () => {
  const folder = temporaryFolder()
  const checked = await selfCheck(folder, '--product-acceptance-smoke-test')
  expect(checked.code, checked.log).toBe(0)
  expect(JSON.parse(checked.output)).toMatchObject({
    testA_manualProductSale: true,
    testD_importCreated: 200,
    testD_importFailed: 0,
  })

  const file = join(folder, 'bulk.csv')
  // Rows run from B0 with barcode 6294000000000 to B299 with 6294000000299, so neither SKUs nor
  // barcodes repeat within the file. The count of 300 is repeated in the environment and the
  // expected results below.
  const rows = Array.from({ length: 300 }, (_, i) => `B${i},Bulk,pc,1,2,${6294000000000 + i}`)
  writeFileSync(file, ['sku,name,unit,purchasePrice,sellingPrice,barcode', ...rows].join('\n'))
  const importBulk = (environment: Record<string, string>) =>
    selfCheck(folder, '--product-acceptance-bulk-only', environment)
  const bulk = { GANTRIX_STORE_BULK_IMPORT_CSV: file, PRODUCT_ACCEPTANCE_IMPORT_ROWS: '300' }
  const imported = await importBulk(bulk)
  expect(imported.code, imported.log).toBe(0)
  expect(JSON.parse(imported.output)).toMatchObject({ testD_bulkImportCount: 300, testD_importCreated: 300 })

  // all of it is there already
  const again = await importBulk(bulk)
  // The same file a second time creates nothing, and that counts as a failed run although no row
  // failed. With the output empty, the reason can be read only in the log.
  expect(again).toMatchObject({ code: 1, output: '' })
  expect(readFileSync(join(folder, 'logs', 'kolvenpos.log'), 'utf8')).toContain(
    'Main-process bulk import failed: created=0 failed=0',
  )
})

test.concurrent('an installed build refuses a damaged update, takes the sound one, and comes back with its shop and its phones', async ({
  expect,
}) => {
  const phonePort = String(await freePort())
  // Both starts share the folder, launcher and phone port. The track is given to the first start
  // alone; the second finds the shop as it was left.
  const start = {
    folder: temporaryFolder(),
    launcher: delivered.launcher,
    environment: {
      KOLVEN_BROWSER: browserWithPort(),
      POS_SYNC_ENABLED: '1',
      POS_SYNC_PORT: phonePort,
    },
  }
  const version = (page: Page) => page.evaluate('desktopApi.app.getVersion()')
  // Has to be in place before the start, or the application could fetch a sound update first.
  delivered.feed.tamperWith(TAMPERING['a changed byte'])
  await using first = await startApplication({ ...start, track: 'retail' })
  // the only user of a shop needs no sign-in after a start
  await first.page.evaluate(
    `desktopApi.auth.bootstrap(${JSON.stringify({ ...OWNER, displayName: 'نورة', confirmPassword: OWNER.password })})`,
  )
  await first.page.reload()
  const updateIs = async (page: Page, status: string) => {
    await expect
      .poll(() => page.evaluate('desktopApi.autoUpdate.getState().then(state => state.status)'))
      .toBe(status)
    await page.reload() // the banner looks only every half a minute
  }
  await updateIs(first.page, 'error')
  await first.page.see('تعذّر التحديث التلقائي')
  await first.stop()

  // Hands the content on unchanged, which replaces the damage set above.
  delivered.feed.tamperWith((_, content) => content)
  await using second = await startApplication(start)
  // Still the old version: the refused update has not been installed in part or on the restart.
  expect(await version(second.page)).toBe('1.0.0')
  await updateIs(second.page, 'ready')
  await second.page.click('button', 'أعد التشغيل الآن')
  // The click replaces the running program, so the version and the user are read from the new
  // page. Getting the owner's name without a sign-in shows that the shop's data came along.
  const updated = await second.restarted()
  expect(await version(updated)).toBe('1.1.0')
  expect(await updated.evaluate('desktopApi.auth.me().then(user => user.username)')).toBe(OWNER.username)
  const phones = `http://127.0.0.1:${phonePort}/api/pos/sync/health`
  // The sync service may come up later than the window. A refused connection rejects the fetch,
  // and the poll then tries again.
  await expect.poll(() => fetch(phones).then(answer => answer.ok)).toBe(true)
  // the program that Windows' firewall was asked about
  const listening = join(dirname(delivered.launcher), 'runtime', process.version, 'node.exe')
  // Tests both directions: the file must exist on Windows and must be absent elsewhere. Its folder
  // is named after the Node version running this test, so the build has to ship that same version.
  expect(existsSync(listening)).toBe(testsWindows)
})

/*
 * Runs the whole move against a test hosting: a shop asks for it through its request handler, and
 * nextStart then plays the following program start, which carries it out or finds the saved
 * address. The tests share no shop; each opens its own, and steers it through `machine`, whose
 * fields stand for the keyring, the registered device and the button pressed, and which counts
 * questions and restarts. Within a test the order matters, since each start works on the files
 * that the step before has left in the user data folder.
 */
import { globSync, readdirSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { expect, test, vi } from 'vitest'
import { failureMessages } from '#contract/messages/failure-messages.ts'
import { hostingMessages } from '#contract/messages/hosting-messages.ts'
import { textOf } from '#contract/messages/message.ts'
import { startTestHosting } from '#main/testing/hosting/test-hosting.ts'
import type { Fault } from '#main/testing/loopback/faults.ts'
import { TEST_DEVICE_FORM } from '#main/testing/test-device-form.ts'
import { keyring, lockedKeyring } from '#main/testing/test-keyring.ts'
import { databaseFileOf, openMovableShop } from './test-move.ts'

type Shop = Awaited<ReturnType<typeof openMovableShop>>

test('the next start moves the shop with its devices, and finds it there from then on', async () => {
  await using hosting = await startTestHosting()
  const shop = await openMovableShop(hosting)
  const deviceId = createDevice(shop)
  expect(await shop.request('cloud-workspace:info')).toEqual({ pending: false, url: null })
  expect(await shop.nextStart()).toBeUndefined()

  expect(await shop.move()).toEqual({ started: true })
  expect(shop.machine).toMatchObject({ questions: 1, restarts: 1 })
  expect(await shop.request('cloud-workspace:info')).toEqual({ pending: true, url: null })
  await expect(shop.move()).rejects.toThrow('النقل جارٍ بالفعل')
  const given = 'https://given.example/'
  // While the move is only planned, an address given to the start wins, and the plan stays for the
  // start after it.
  expect(await shop.nextStart(given)).toBe(given)

  const url = await shop.nextStart()
  const zatca = [{ id: deviceId, environment: 'production', json: expect.stringContaining('PRIVATE KEY') }]
  expect(hosting.workspaces).toMatchObject([{ url, shop: { code: 'SHOP-1', snapshot: { zatca } } }])
  // Once the move is done the saved address wins over the given one. A single request in total
  // shows that later starts read the file and don't ask the hosting again.
  expect(await shop.nextStart(given)).toBe(url)
  expect(hosting.requests).toHaveLength(1)

  const workspaceFile = join(shop.userDataFolder, 'cloud-workspace.json')
  // '{}' is valid JSON without a url, so it gets past the parser and fails at the schema. The
  // given address must not hide the damage, or the shop could open somewhere else.
  for (const damaged of ['', '{}']) {
    writeFileSync(workspaceFile, damaged)
    await expect(shop.nextStart(given)).rejects.toThrow(
      textOf(hostingMessages.workspaceFileUnreadable, workspaceFile),
    )
  }
})

test.each<[string, string, (shop: Shop) => unknown]>([
  [
    'an unregistered device',
    'يلزم تفعيل الجهاز',
    ({ machine }) => Object.assign(machine, { device: undefined }),
  ],
  [
    'a locked keyring',
    failureMessages.masterKeyUnreadable.en,
    ({ machine }) => Object.assign(machine, { secureStorage: lockedKeyring }),
  ],
  ['no hosting', 'تعذر إتمام النقل. تواصل مع الدعم.', () => vi.stubEnv('KOLVEN_WORKSPACE_HOST', '')],
  [
    'a device without its keys',
    'أوقف النقل لحماية سلسلة الفواتير',
    shop => writeFileSync(stateFileOf(shop), 'x'),
  ],
  ['a damaged database', 'تعذر نسخ قاعدة بيانات المحل للنقل', damage],
  ['a cashier', 'يلزم حساب مدير المحل.', ({ signIn }) => signIn('seller')],
])('%s is refused before the question, and nothing is written', async (_, reason, prepare) => {
  await using hosting = await startTestHosting()
  const shop = await openMovableShop(hosting)
  // The device comes before the preparation, because one case overwrites its state file.
  createDevice(shop)
  await prepare(shop)
  // Listed after the preparation, which may itself write files. The equal list afterwards shows
  // that neither a plan nor the rehearsal copy stays behind; it compares names, not contents.
  const files = readdirSync(shop.userDataFolder)
  await expect(shop.move()).rejects.toThrow(reason)
  expect(shop.machine).toMatchObject({ questions: 0, restarts: 0 })
  expect(readdirSync(shop.userDataFolder)).toEqual(files)
})

test('a shop is too large by its content, not by its file, and a device that was unlinked or never onboarded needs no keys', async () => {
  await using hosting = await startTestHosting()
  const shop = await openMovableShop(hosting)
  // 101 MiB is above the limit of 100 but below three times it, so the size comes from a real copy
  // and not from the page count alone.
  shop.db.execute('CREATE TABLE "Filling" AS SELECT randomblob(101 * 1048576)')
  await expect(shop.move()).rejects.toThrow('حجم البيانات يحتاج نقلًا بإشراف الدعم')
  // Dropping the table frees its pages, which the file may keep. The copy leaves them out, so the
  // same shop is now small enough.
  shop.db.execute('DROP TABLE "Filling"')
  createDevice(shop)
  // This device has counted to 7 and is then unlinked; the next one stays as it was created.
  // Neither may make the missing state file a reason to refuse.
  shop.db.execute('UPDATE "ZatcaDevice" SET "currentIcv" = 7')
  shop.einvoicing.manager.unlinkAll()
  createDevice(shop)
  rmSync(stateFileOf(shop))
  // Button 0 cancels. The one question counted below is this one, as the oversized shop was
  // refused before it was asked.
  shop.machine.pressed = 0
  expect(await shop.move()).toEqual({ started: false })
  expect(shop.machine).toMatchObject({ questions: 1, restarts: 0 })
  expect(await shop.nextStart()).toBeUndefined()
})

const notCompleted = (reason: string) => textOf(hostingMessages.notCompleted, reason)

test('whatever fails is tried again at the next start, with the snapshot that the hosting may have', async () => {
  await using hosting = await startTestHosting()
  const shop = await openMovableShop(hosting)
  await shop.move()
  // An error text from the hosting is shown as it is; without a usable one the status stands in,
  // so a url of 7 gives "200". The foreign address passes the schema and is refused by the address
  // check. The lost answer comes last, because by then the hosting has the shop.
  const failures: [Fault, string][] = [
    [{ kind: 'answer', status: 409, body: { error: 'لا مكان' } }, notCompleted('لا مكان')],
    [{ kind: 'answer', status: 502, body: {} }, notCompleted('502')],
    [{ kind: 'answer', status: 200, body: { url: 7 } }, notCompleted('200')],
    [{ kind: 'answer', status: 200, body: { url: 'https://elsewhere.example/' } }, 'Use the HTTPS workspace'],
    [{ kind: 'rubbish', content: '<html>' }, notCompleted('200')],
    [{ kind: 'redirect', to: hosting.url }, notCompleted('unexpected redirect')],
    [{ kind: 'lose-answer' }, 'أعد فتح البرنامج للمحاولة'],
  ]
  for (const [fault, reason] of failures) {
    hosting.misbehave(fault)
    await expect(shop.nextStart(), reason).rejects.toThrow(reason)
  }
  const [first] = hosting.workspaces

  shop.machine.secureStorage = lockedKeyring
  await expect(shop.nextStart()).rejects.toThrow('تعذر فتح التخزين الآمن')
  // The keyring is put back in the same step, so that the missing device is the only thing left to
  // fail.
  Object.assign(shop.machine, { secureStorage: keyring, device: undefined })
  await expect(shop.nextStart()).rejects.toThrow('تعذر قراءة تسجيل الجهاز')
  shop.machine.device = hosting.device
  // A snapshot made now would differ from the one the hosting has. Getting the first address back,
  // with still one workspace, shows that the earlier snapshot was sent again.
  shop.db.execute('CREATE TABLE "Later" ("id" TEXT)')
  expect(await shop.nextStart()).toBe(first?.url)
  expect(hosting.workspaces).toHaveLength(1)
})

test('a damaged plan of the move is not taken for a locked keyring, and says what to do', async () => {
  await using hosting = await startTestHosting()
  const shop = await openMovableShop(hosting)
  await shop.move()
  const file = join(shop.userDataFolder, 'cloud-migration.enc')
  writeFileSync(file, '')
  await expect(shop.nextStart()).rejects.toThrow(textOf(hostingMessages.moveFileDamaged, file))
  // Without the plan there is no move to finish, so the start finds no workspace and the local
  // shop can open.
  rmSync(file)
  expect(await shop.nextStart()).toBeUndefined()
})

function createDevice({ einvoicing }: Shop): string {
  const created = einvoicing.manager.createDevice(TEST_DEVICE_FORM)
  if (!created.success) throw new Error(created.error)
  return created.data.deviceId
}

const stateFileOf = ({ userDataFolder }: Shop): string =>
  join(userDataFolder, ...globSync('zatca/*.production.enc', { cwd: userDataFolder }))

/** An index without its rows: the database opens and works, and fails its check. */
function damage({ db }: Shop): void {
  // In defensive mode SQLite refuses direct writes to its schema table, which the damage needs.
  using connection = new DatabaseSync(databaseFileOf(db), { defensive: false })
  // The partial index skips the row 'a', as its id is not null. With the condition cut from the
  // stored schema, the index claims to cover every row and still has no entry for 'a'.
  connection.exec(`CREATE TABLE "Damaged" ("id" TEXT); INSERT INTO "Damaged" VALUES ('a');
    CREATE INDEX "Lost" ON "Damaged" ("id") WHERE "id" IS NULL; PRAGMA writable_schema = ON;
    UPDATE "sqlite_schema" SET "sql" = replace("sql", ' WHERE "id" IS NULL', '')`)
}

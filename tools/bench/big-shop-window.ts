import { mkdirSync, mkdtempDisposableSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { type RunningApplication, startApplication } from '../window/application.ts'
import { prepareStore } from '../window/installed-store.ts'
import { copyToDisk, OWNER } from './bench-shop.ts'

export type InstalledShop = ReturnType<typeof installBigShop>

/** Puts a copy of the big shop into a data folder for the real application, until the scope ends. */
export function installBigShop(
  bigShopFile: string,
  environmentIn?: (folder: string) => Record<string, string>,
) {
  using unlessInstalled = new DisposableStack()
  const folder = unlessInstalled.use(mkdtempDisposableSync(join(tmpdir(), 'kolvenpos-bench-'))).path
  const file = prepareStore(folder)
  copyToDisk(bigShopFile, file)
  // today's backup is done, so that it disturbs only the bench that measures it
  const backups = join(dirname(file), 'backups')
  mkdirSync(backups, { recursive: true })
  writeFileSync(join(backups, 'settings.json'), JSON.stringify({ lastAutomaticBackupAt: new Date() }))

  /** Each part has a start of its own: the first round after one reads the most, and the process is still small. */
  async function afterAStart<Result>(work: (application: RunningApplication) => Promise<Result>) {
    await using application = await startApplication({ folder, environment: environmentIn?.(folder) })
    await application.page.evaluate(`desktopApi.auth.login(${JSON.stringify(OWNER)})`)
    return await work(application)
  }
  const removal = unlessInstalled.move()
  return { folder, file, afterAStart, [Symbol.dispose]: () => removal.dispose() }
}

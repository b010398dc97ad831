import { sql } from 'drizzle-orm'
import { vi } from 'vitest'
import { type Db, registerHandlers } from '#main/runtime/index.ts'
import type { TestHosting } from '#main/testing/hosting/test-hosting.ts'
import { keyring } from '#main/testing/test-keyring.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { findWorkspace } from './find-workspace.ts'
import { hostingHandlers } from './handlers.ts'

export const databaseFileOf = (db: Db): string =>
  db.get<{ file: string }>(sql`SELECT "file" FROM pragma_database_list`).file

/** A shop on this device that can move to the hosting. `machine` can be changed at any time. */
export async function openMovableShop({ device, environment }: TestHosting) {
  vi.stubEnv('KOLVEN_WORKSPACE_HOST', environment.KOLVEN_WORKSPACE_HOST)
  const staff = { owner: 'administrator', seller: 'cashier' }
  const shop = await openTestShop({ staff, secureStorage: keyring })
  const machine = {
    secureStorage: keyring,
    device: device as TestHosting['device'] | undefined,
    /** The index of the button that the owner presses. */
    pressed: 1,
    questions: 0,
    restarts: 0,
  }
  const host = {
    folders: { userData: shop.userDataFolder },
    get secureStorage() {
      return machine.secureStorage
    },
    dialogs: {
      async ask() {
        machine.questions++
        return machine.pressed
      },
    },
  }
  const deviceKey = () => machine.device
  const rows = hostingHandlers({
    host,
    deviceKey,
    restart: { afterAnswer: () => void machine.restarts++ },
    databasePath: databaseFileOf(shop.db),
    db: shop.db,
    accountCode: () => 'SHOP-1',
  })
  registerHandlers(shop.router, rows)
  await shop.signIn('owner')
  return {
    ...shop,
    machine,
    move: () => shop.request('cloud-workspace:migrate'),
    /** What the next start finds, before it opens anything. */
    nextStart: (switchAddress?: string) => findWorkspace({ host, deviceKey, switchAddress }),
  }
}

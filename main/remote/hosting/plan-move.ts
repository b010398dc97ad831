import { randomBytes } from 'node:crypto'
import { once } from 'node:events'
import { rm, stat } from 'node:fs/promises'
import { join } from 'node:path'
import { Worker } from 'node:worker_threads'
import { sql } from 'drizzle-orm'
import { refusal } from '#contract/domain-error.ts'
import { hostingMessages } from '#contract/messages/hosting-messages.ts'
import type { HostDialogs } from '#host/desktop-host.ts'
import { refusingHostFailures } from '#main/documents/index.ts'
import type { Db, Restart } from '#main/runtime/index.ts'
import type { DeviceKey } from '../device/device-key.ts'
import { readDeviceStates } from './device-states.ts'
import { type MovingHost, refuseSecondMove, writePlannedMove } from './move-file.ts'
import { notCopied } from './not-copied.ts'
import { MAX_SNAPSHOT } from './snapshot.ts'
import { findWorkspaceHost } from './workspace-address.ts'

export interface MovableShop {
  readonly host: MovingHost & { readonly dialogs: Pick<HostDialogs, 'ask'> }
  readonly restart: Pick<Restart, 'afterAnswer'>
  readonly deviceKey: () => DeviceKey | undefined
  /** The database that the shop works on. */
  readonly databasePath: string
  readonly db: Db
  /** Under which the ordering platform knows the shop. */
  readonly accountCode: () => string | undefined
}

/**
 * Asks the owner, and has the next start carry out the move. It never opens the local shop again, so whatever would
 * keep the move from ever succeeding is refused here.
 */
export async function planMove(shop: MovableShop): Promise<{ started: boolean }> {
  const { host, restart, databasePath, accountCode } = shop
  await requireMovable(shop)
  if (!(await isConfirmed(host))) return { started: false }
  // the question may have stood there for hours, while the shop went on
  await requireMovable(shop)
  const transferId = randomBytes(16).toString('hex')
  writePlannedMove(host, { transferId, databasePath, code: accountCode() ?? null })
  restart.afterAnswer()
  return { started: true }
}

async function requireMovable(shop: MovableShop): Promise<void> {
  const { host, db, deviceKey } = shop
  if (!host.secureStorage.isAvailable() || !deviceKey()) throw refusal(hostingMessages.deviceNotReady)
  refuseSecondMove(host)
  if (!findWorkspaceHost()) throw refusal(hostingMessages.noHosting)
  readDeviceStates(db, host)
  if ((await snapshotSize(shop)) > MAX_SNAPSHOT) throw refusal(hostingMessages.tooLarge)
}

/** Makes the snapshot as the move will, on a thread of its own, and throws it away. */
async function snapshotSize({ host, db, databasePath }: MovableShop): Promise<number> {
  const { used } = db.get<{ used: number }>(sql`
    SELECT ("page_count" - "freelist_count") * "page_size" AS "used"
    FROM pragma_page_count, pragma_freelist_count, pragma_page_size`)
  // a copy only closes the gaps in its pages, and SQLite keeps these at least a third full
  if (used > 3 * MAX_SNAPSHOT) return used
  const target = join(host.folders.userData, 'cloud-snapshot-rehearsal.db')
  try {
    const workerData = { databasePath, target }
    await once(new Worker(new URL('./rehearse-snapshot.ts', import.meta.url), { workerData }), 'exit')
    return (await stat(target)).size
  } catch (failure) {
    throw notCopied(failure)
  } finally {
    await rm(target, { force: true })
  }
}

async function isConfirmed({ dialogs }: MovableShop['host']): Promise<boolean> {
  const pressed = await refusingHostFailures(() =>
    dialogs.ask({
      title: 'نقل بيانات المحل إلى السحابة',
      message: `سيُغلق البرنامج لنقل قاعدة البيانات ومفاتيح الفوترة إلى خادم ${findWorkspaceHost()}. بعد النقل يعمل هذا الجهاز وجميع الأجهزة على البيانات السحابية نفسها ويتطلب اتصالًا بالإنترنت.`,
      detail:
        'احفظ عملك وأغلق أي نسخة أخرى من البرنامج. ستبقى القاعدة المحلية نسخة احتياطية، ولن يُستأنف البيع المحلي تلقائيًا عند فشل النقل. الدخول السحابي بنفس مستخدمي المحل وكلمات مرورهم. لا يمكن التراجع عن النقل، ولا تنتقل معه الطلبات الأونلاين ولا بيانات النشاط الآخر على هذا الجهاز.',
      buttons: ['إلغاء', 'نقل البيانات وإعادة التشغيل'],
      cancelButton: 0,
    }),
  )
  return pressed === 1
}

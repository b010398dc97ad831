// Run by killed-move.test.ts, which kills this process while it trades, plans a move and carries it out.

import { rmSync, writeSync } from 'node:fs'
import { flushCompileCache } from 'node:module'
import { dirname, join } from 'node:path'
import { openDatabase } from '#main/runtime/index.ts'
import { keyring } from '#main/testing/test-keyring.ts'
import { findWorkspace } from './find-workspace.ts'
import { planMove } from './plan-move.ts'

flushCompileCache() // Node would write it at the exit, which a killed process never reaches

const [databasePath = '', device = ''] = process.argv.slice(2)
const userData = dirname(databasePath)
const host = { folders: { userData }, secureStorage: keyring, dialogs: { ask: async () => 1 } }
const deviceKey = () => JSON.parse(device)
const answer = (text: string) => writeSync(1, `${text}\n`)

/** One life of the application, up to its restart. */
async function live(): Promise<void> {
  answer('start')
  if (await findWorkspace({ host, deviceKey, switchAddress: undefined })) {
    answer('moved')
    // the shop is back here, and moves once more
    return rmSync(join(userData, 'cloud-workspace.json'))
  }
  const db = openDatabase(databasePath)
  db.execute('INSERT INTO "Trade" DEFAULT VALUES')
  answer('traded')
  const restart = { afterAnswer: () => {} }
  await planMove({ host, restart, deviceKey, databasePath, db, accountCode: () => undefined })
  answer('planned')
  db.close()
}

for (;;) await live().catch(failure => answer(`failed: ${failure.message}`))

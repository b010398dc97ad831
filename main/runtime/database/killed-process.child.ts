// Run by killed-process.test.ts, which kills this process while it works.

import { writeSync } from 'node:fs'
import { flushCompileCache } from 'node:module'
import { count } from 'drizzle-orm'
import { checkDatabaseConnection } from './connection-check.ts'
import { DatabaseRuntime } from './database-runtime.ts'
import { applyBundledMigrations } from './migrations.ts'
import { appSettings } from './tables.ts'

flushCompileCache() // Node would write it at the exit, which a killed process never reaches

const [task, file = '', migrationsFolder = ''] = process.argv.slice(2)
const answer = (text: unknown) => writeSync(1, `${text}\n`)

if (task === 'migrate') {
  answer('started')
  applyBundledMigrations(file, migrationsFolder)
} else {
  const runtime = new DatabaseRuntime(file, 'test')
  checkDatabaseConnection(runtime)
  const rows = runtime.client.select({ count: count() }).from(appSettings).get()?.count ?? 0
  for (let sale = rows / 50 + 1; ; sale++) {
    runtime.client.transaction(tx => {
      for (let line = 0; line < 50; line++)
        tx.insert(appSettings)
          .values({ key: `${sale}.${line}`, value: String(sale) })
          .run()
    })
    answer(sale)
  }
}

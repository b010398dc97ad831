// Run by damage.test.ts: a disk can only fail under a whole process, and what maps the file into memory ends with it.

import { truncateSync } from 'node:fs'
import { spoilPages } from '#main/testing/failing-disk/spoil-pages.ts'
import { checkDatabaseConnection } from './connection-check.ts'
import { isDamage } from './damaged-database.ts'
import { DatabaseRuntime } from './database-runtime.ts'
import { appSettings } from './tables.ts'

const [file = '', how, ...pages] = process.argv.slice(2)
const runtime = new DatabaseRuntime(file, 'test')
checkDatabaseConnection(runtime)
const settings = runtime.client.select().from(appSettings)
settings.limit(1).all()
if (how === 'cut off') truncateSync(file, 100_000)
else spoilPages(file, pages.map(Number))
try {
  settings.limit(-1).all()
  console.log('read')
} catch (failure) {
  console.log(isDamage(failure) ? 'damage' : failure)
}

// Run by recovery.test.ts: a disk can only fail under a whole process.

import { Restart } from '#main/runtime/index.ts'
import { Recovery } from './recovery.ts'

const [databaseFile = ''] = process.argv.slice(2)
const host = { onQuit() {}, quit() {}, relaunch: async () => undefined as never }
const recovery = new Recovery({ databaseFile, restart: new Restart(host, false) })
const { isSound } = await recovery.examine()
const { keptAs } = await recovery.offer()
await recovery.goBack({ lastInvoiceNumber: 'INV-000003' })
console.log(JSON.stringify({ isSound, keptAs }))
process.exit()

/*
 * Checks once for an update as version 1.9.0 of a shop, and prints the kind of each event for its
 * parent to read.
 */
import { join } from 'node:path'
import { thisSystem } from '#host/this-system.ts'
import { createUpdateClient } from '#host/updates/update-client.ts'

const [shop = '', address = '', publicKey = ''] = process.argv.slice(2)
const running = { application: join(shop, 'versions', '1.9.0'), version: '1.9.0' }
const client = createUpdateClient(thisSystem, running, { address, publicKey }, ({ kind }) => {
  console.log(kind)
})
await client.check()

/*
 * Checks which business inherits the three online-order files that lie in the folder of the whole
 * device. Each test writes them there, starts the device and looks in which folders they turn up.
 * The orders put into the track databases beforehand decide the expected owner.
 */
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import type { BusinessTrack } from '#contract/business-track.ts'
import { onlineOrderInbox, onlineOrderSyncStates } from '#main/online/tables.ts'
import { restaurantOrders } from '#main/restaurant/tables.ts'
import { type Db, insertRow, isoNow } from '#main/runtime/index.ts'
import { TestDevice } from './test-device.ts'

const FILES = ['online-orders.json', 'online-platform-account.json', 'online-sites.json']
const serverUrl = 'https://orders.example'
const scope = { namespace: 'branch', serverUrl, tenantId: 't', branchId: 'b', deviceId: 'd' }

/** As the device kept them for both its businesses. */
function writeEarlierConnection(device: TestDevice, orders: readonly string[]): void {
  const items = [{ productName: 'قهوة', quantity: 1, lineTotalCents: 1150 }]
  const status = { paymentStatus: 'unpaid', onlineStatus: 'received', posStatus: 'pending' }
  const mappings = orders.map(id => ({ onlineOrderId: id, kitchenOrderId: id, items, ...status }))
  for (const name of FILES) writeFileSync(device.file(name), JSON.stringify({ name, serverUrl, mappings }))
}

/**
 * Lists the holders of each file as the folder and the name read from its content. A file left
 * behind in the device folder, copied twice or swapped with another would make the lists differ
 * from heldBy.
 */
const holdersOf = (device: TestDevice) =>
  FILES.map(name => {
    const holders = ['', 'retail', 'cafe'].filter(folder => existsSync(device.file(folder, name)))
    return holders.map(
      folder => `${folder} ${JSON.parse(readFileSync(device.file(folder, name), 'utf8')).name}`,
    )
  })
const heldBy = (track: BusinessTrack) => FILES.map(name => [`${track} ${name}`])

const polled = (db: Db, ids: readonly string[]) =>
  db.transaction(tx => {
    for (const id of ids) insertRow(tx, restaurantOrders, { id, orderType: 'takeaway' })
  })
const delivered = (db: Db, ids: readonly string[]) =>
  db.transaction(tx => {
    insertRow(tx, onlineOrderSyncStates, scope)
    for (const [index, orderId] of ids.entries()) {
      // The sync state takes the whole scope, an inbox row only the owner fields without the
      // server address.
      const { serverUrl: _, ...owner } = scope
      const status = { remoteStatus: 'received', paymentStatus: 'unpaid', state: 'RECEIVED' } as const
      const order = { orderId, kitchenOrderId: orderId, eventSeq: index + 1, payloadJson: '{}' }
      insertRow(tx, onlineOrderInbox, { ...owner, ...order, ...status, receivedAt: isoNow() })
    }
  })

test.each([
  ['the business that holds its polled orders', polled, 'cafe'],
  ['the business that holds its delivered orders', delivered, 'cafe'],
  ['the open one, if neither holds any', () => {}, 'retail'],
] as const)('a connection of the whole device goes to %s', async (_, takeIn, owner) => {
  const device = new TestDevice()
  await (await device.start()).choose('cafe')
  const cafe = await device.start()
  // The café holds three of the four mapped orders and the store one, so the café must win
  // although the store is open.
  takeIn(cafe.db, ['1', '2', '3'])
  await cafe.choose('retail')
  const retail = await device.start()
  takeIn(retail.db, ['4']) // taken from the café while the store was open
  writeEarlierConnection(device, ['1', '2', '3', '4'])

  // The second start shows that files once assigned stay where they are.
  for (const _ of [1, 2]) {
    await device.start()
    expect(holdersOf(device)).toEqual(heldBy(owner))
  }
})

test('a device without a business keeps its connection for the one that is chosen first', async () => {
  const device = new TestDevice()
  const first = await device.start()
  // No track is open in this run, so the files wait in the device folder until the start after the
  // choice.
  writeEarlierConnection(device, [])
  await first.choose('cafe')
  await device.start()
  expect(holdersOf(device)).toEqual(heldBy('cafe'))
})

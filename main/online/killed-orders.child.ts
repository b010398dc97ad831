// Run by killed-orders.test.ts, which kills this process while it takes in orders and serves them.

import { writeSync } from 'node:fs'
import { dirname } from 'node:path'
import { setImmediate } from 'node:timers/promises'
import { openChildShop } from '#main/testing/child-shop.ts'
import { keyring } from '#main/testing/test-keyring.ts'

const [file = ''] = process.argv.slice(2)
const { request } = openChildShop(file, {
  getBusinessTrack: () => 'cafe',
  secureStorage: keyring,
  userDataFolder: dirname(file),
})
const NEXT = { pending: 'preparing', preparing: 'ready', ready: 'completed' } as const

// Goes straight to the descriptor, so the line is out before the first order is taken in and can't
// sit in a stream's buffer when the process dies.
writeSync(1, 'open\n')
// Goes round until the process is killed or a request fails. Waiting for `setImmediate` lets the
// event loop turn between rounds, even if the requests settle without any I/O.
for (;;) {
  await setImmediate()
  await request('online-orders:sync-now')
  const orders = await request('restaurant-orders:list-open')
  for (const { id: orderId, status } of orders)
    if (status in NEXT && Math.random() < 0.3)
      await request('restaurant-orders:set-status', { orderId, status: NEXT[status as keyof typeof NEXT] })
}

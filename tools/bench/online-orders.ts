/*
 * Measures how a shop takes in online orders from a test platform, first a backlog of 1000 and
 * then 40 one by one. For the backlog it reports how barcode scans fare meanwhile, for the single
 * ones the time until the platform has its confirmation. Both parts rely on `untilStored`, which
 * watches the platform's list of unconfirmed orders.
 */
import { startTestPlatform, type TestPlatform } from '#main/testing/platform/test-platform.ts'
import { eventually, NotYet } from '../window/eventually.ts'
import { environmentForOrdering } from '../window/ordering-platform.ts'
import type { Page } from '../window/page.ts'
import { installBigShop } from './big-shop-window.ts'
import { type Figure, median } from './figure.ts'
import { productBarcode } from './sample-products.ts'
import { whileScanning } from './scanning.ts'

const WAITING = 1000
const SINGLE_ORDERS = 40

/** The real application in the big shop, connected to a platform of ours. */
export async function measureOnlineOrders(bigShopFile: string): Promise<Figure[]> {
  await using platform = await startTestPlatform({ durable: true })
  using shop = installBigShop(bigShopFile, folder => environmentForOrdering(platform, folder))
  return await shop.afterAStart(async ({ page }) => {
    // The shop gets its connection settings afterwards, in `takeIn`, so these orders pile up and
    // are taken in during the scans.
    for (let placed = 0; placed < WAITING; placed++) order(platform)
    const takeIn = async () => {
      await connect(page, platform)
      await untilStored(platform)
    }
    const scans = await whileScanning(
      page,
      `${WAITING} waiting orders are taken in`,
      takeIn,
      productBarcode(0),
    )
    // Without this wait the first single order could also be charged for setting up the
    // connection.
    await eventually(async () => {
      if (platform.listeners === 0) throw new NotYet('The shop does not listen for orders')
    })
    const times: number[] = []
    for (let placed = 0; placed < SINGLE_ORDERS; placed++) {
      const start = performance.now()
      order(platform)
      // Waiting for each order before placing the next keeps them from queueing, so a time covers
      // one order.
      await untilStored(platform)
      times.push(performance.now() - start)
    }
    return [
      scans,
      {
        name: 'the longest way of an online order from its announcement into the kitchen',
        measured: Math.max(...times),
        against: median(times),
        reference: 'the median',
        unit: 'ms',
        aim: { value: 200 },
      },
    ]
  })
}

/** One in four is paid, and becomes a sale too. */
const order = (platform: TestPlatform): string =>
  platform.place(platform.orders.length % 4 === 0 ? { payment_status: 'paid', payment_method: 'card' } : {})

const connect = (page: Page, { url, posToken }: TestPlatform): Promise<unknown> =>
  page.evaluate(
    `desktopApi.onlineOrders.saveSettings(${JSON.stringify({ enabled: true, serverUrl: url, token: posToken })})`,
  )

/** An order is confirmed once it is stored with its kitchen order. */
async function untilStored(platform: TestPlatform): Promise<void> {
  // Looking about every millisecond adds little to times that are held against an aim of 200 ms.
  while (platform.unconfirmed().length > 0) await new Promise(resolve => setTimeout(resolve, 1))
}

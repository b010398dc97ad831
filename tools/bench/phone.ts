/*
 * Times each view that the application serves to a phone, and the cashier's scans during the same
 * minutes. The newest sales are first moved to the present in the database file, before the
 * application starts. The page then hands over the address and token, and the requests are sent
 * from this process, not from the page.
 */
import { DatabaseSync } from 'node:sqlite'
import type { PairingQr } from '#contract/remote.ts'
import { installBigShop } from './big-shop-window.ts'
import { timesOf } from './compare.ts'
import { type Figure, median } from './figure.ts'
import { productBarcode } from './sample-products.ts'
import { whileScanning } from './scanning.ts'

const ROUNDS = 10
/** As many as on one of its days. */
const SALES_TODAY = 550

/**
 * The product search uses the last four digits of the first barcode, "0000".
 */
const VIEWS = [
  'overview',
  'report',
  'sales?range=month',
  'products',
  `products?q=${productBarcode(0).slice(-4)}`,
  'alerts',
  'customers',
  'zatca',
]

/** The real application in the big shop, read by a phone while a cashier scans. */
export async function measurePhone(bigShopFile: string): Promise<Figure[]> {
  using shop = installBigShop(bigShopFile)
  bringSalesToToday(shop.file)
  return await shop.afterAStart(async ({ page }) => {
    const { baseUrl, token } = await page.evaluate<PairingQr>('desktopApi.posSync.getQr()')
    async function read(view: string): Promise<void> {
      const answer = await fetch(`${baseUrl}/${view}`, { headers: { 'X-POS-Sync-Token': token } })
      // A refusal may come quickly, and would otherwise count as a good time.
      if (!answer.ok) throw new Error(`${view} was answered with ${answer.status}`)
      // Read to the end, so that the time includes the whole body and not just the headers.
      await answer.text()
    }
    const figures: Figure[] = []
    const scans = await whileScanning(
      page,
      'a phone reads every view',
      async () => {
        for (const view of VIEWS) {
          const times = await timesOf(() => read(view), 0, ROUNDS)
          figures.push({
            name: `the phone's view "${view}" in the big shop`,
            measured: median(times),
            unit: 'ms',
            aim: { value: 100 },
          })
        }
      },
      productBarcode(0),
    )
    return [...figures, scans]
  })
}

/** The big shop's last day was that of its making. */
function bringSalesToToday(file: string): void {
  using connection = new DatabaseSync(file)
  // Spreads the sales over the last five minutes: `seq` 601 lands one second ago, 899 lands 299
  // seconds ago. The range is counted in `seq`, so a sale in it with another status keeps its
  // time.
  connection
    .prepare(
      `UPDATE "Sale" SET "completedAt" = strftime('%FT%H:%M:%fZ', 'now', '-' || ("seq" % 300) || ' seconds')
       WHERE "status" = 'completed' AND "seq" > (SELECT max("seq") FROM "Sale") - ?`,
    )
    .run(SALES_TODAY)
}

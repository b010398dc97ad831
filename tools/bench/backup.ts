/*
 * Measures a full backup of the big shop while scans run and products' categories are still being
 * saved. The backup and the saves share one function inside the page, while the scans are driven
 * from outside and memory is watched by process id. It yields four figures: the whole duration,
 * the scans, the slowest save and the growth.
 */
import { installBigShop } from './big-shop-window.ts'
import type { Figure } from './figure.ts'
import { watchGrowth } from './memory.ts'
import { productBarcode } from './sample-products.ts'
import { whileScanning } from './scanning.ts'

/** The real application, which backs up the big shop, mirrors the copy and checks it, while the shop works. */
export async function measureBackup(bigShopFile: string): Promise<Figure[]> {
  using shop = installBigShop(bigShopFile)
  return await shop.afterAStart(async ({ page, processId }) => {
    using growth = watchGrowth(processId)
    const start = performance.now()
    let longestSave = 0
    const backUp = async () => {
      // The function travels as its source text, so it can use only what the page itself offers.
      // Its result leaves through longestSave, which is read once whileScanning has settled.
      longestSave = await page.evaluate<number>(`(${backUpWhileSaving})()`)
    }
    const scans = await whileScanning(page, 'a backup is made', backUp, productBarcode(0))
    const measured = performance.now() - start
    return [
      { name: 'a backup of the big shop, mirrored and checked', measured, unit: 'ms' },
      scans,
      {
        name: 'the longest that a change takes meanwhile',
        measured: longestSave,
        unit: 'ms',
        aim: { value: 100 },
      },
      growth.figure(),
    ]
  })
}

/** Serialized and run in the page. A change waits for the disk, which the backup keeps busy. */
async function backUpWhileSaving(): Promise<number> {
  if (!desktopApi) throw new Error('The page has no desktop API')
  const { backup, categories } = desktopApi
  let isDone = false
  const backedUp = backup
    .create()
    .then(({ id }) => backup.validate(id))
    .finally(() => {
      // Set on failure too, so that the loop below ends and awaiting backedUp throws the error.
      isDone = true
    })
  let longest = 0
  for (let count = 0; !isDone; count++) {
    const start = performance.now()
    // The count keeps names and codes distinct, and the first save starts before the backup can
    // have finished.
    await categories.create({ name: `Shelf ${count}`, code: `SHELF-${count}` })
    longest = Math.max(longest, performance.now() - start)
    await new Promise(resolve => setTimeout(resolve, 50))
  }
  const { valid, message } = await backedUp
  if (!valid) throw new Error(message)
  return longest
}

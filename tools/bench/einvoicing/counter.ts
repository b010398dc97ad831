import type { ZatcaMonitorCounts } from '#contract/zatca-monitor.ts'
import { eventually, NotYet } from '../../window/eventually.ts'
import type { Page } from '../../window/page.ts'

/** Fills the shelves with five products. Returns a function that sells them and tells how long the answer took. */
export async function openCounter(page: Page): Promise<() => Promise<number>> {
  await page.evaluate(`(${openInPage})()`)
  return () => page.evaluate<number>('timeOneSale()')
}

/** Waits until the monitor counts so many e-invoices under a filter. */
export const untilCounted = (page: Page, filter: keyof ZatcaMonitorCounts, expected: number): Promise<void> =>
  eventually(async () => {
    const counted = await page.evaluate<number>(
      `desktopApi.zatca.monitor({ pageSize: 1 }).then(({ counts }) => counts.${filter})`,
    )
    if (counted !== expected) throw new NotYet(`"${filter}" counts ${counted} e-invoices, not ${expected}`)
  })

/** Serialized and run in the page, so it must not use outer variables. */
async function openInPage(): Promise<void> {
  if (!desktopApi) throw new Error('The page has no desktop API')
  const { inventory, products, sales } = desktopApi
  const { items } = await products.list({ pageSize: 5 })
  const delivery = { quantity: 1000, unitCost: 1, expiresAt: '2099-12-31' }
  for (const { id } of items) await inventory.receive({ ...delivery, productId: id })
  const lines = items.map(({ id, sellingPrice }) => ({ productId: id, quantity: 1, unitPrice: sellingPrice }))
  const amount = Math.ceil(lines.reduce((sum, line) => sum + line.unitPrice, 0))
  async function timeOneSale(): Promise<number> {
    const start = performance.now()
    await sales.complete({ saleType: 'cash', lines, payments: [{ method: 'cash', amount }] })
    return performance.now() - start
  }
  Object.assign(globalThis, { timeOneSale })
}

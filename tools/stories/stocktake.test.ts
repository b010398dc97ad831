/*
 * Counts the stock of a shop that goes on selling and receiving, and checks that only real
 * differences are booked. Five goods start at 10 each; the test alternates between typing counts
 * and changing stock through the page's API. After each change it polls the input fields, because
 * the next key press acts on what they propose. The final stock and the stocktake's movements are
 * then read back together.
 */
import { expect, test } from 'vitest'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { inventory } from '#renderer/inventory/inventory-labels.ts'
import { counting } from '#renderer/inventory/stocktake/stocktake-labels.ts'
import { fill } from '#renderer/ui/language.ts'
import { startApplication } from '../window/application.ts'
import { goTo } from '../window/go-to.ts'
import type { Page } from '../window/page.ts'
import { sell } from '../window/shop-sales.ts'
import { employ, signIn } from '../window/small-shop.ts'

test('a stocktake while the shop trades books what was miscounted, and nothing that was sold or received', async () => {
  await using application = await startApplication({ folder: temporaryFolder(), track: 'retail' })
  const { page } = application
  await employ(page)
  await signIn(page)
  await page.evaluate(`(${stockInPage})()`)
  await goTo(page, 'inventory')
  await page.click('button', inventory.startStocktake.ar)
  await page.see(fill(counting.progress.ar, { count: 0, total: 5 }))
  await page.click('button', counting.nextUncounted.ar)
  await seeCounts(page, ['10', '10', '10', '10', '10'])
  // The digit is deleted again, so Enter meets an empty field. That must count as no answer, and
  // the proposed 10 comes back.
  await page.typeByHand('5', 'Backspace', 'Enter') // neither 0 nor 10
  await page.see(fill(counting.progress.ar, { count: 0, total: 5 }))
  await seeCounts(page, ['10', '10', '10', '10', '10'])
  await page.click('button', counting.nextUncounted.ar)

  await sellAtTill(page, { A_MILK: 2, B_RICE: 5, E_DATES: 13 })
  await page.evaluate(`(${receiveTeaInPage})(24)`)
  // 10 - 2 = 8, 10 - 5 = 5 and 10 + 24 = 34. The dates were oversold to 10 - 13 = -3, but a count
  // can't be negative, so 0 is proposed.
  await seeCounts(page, ['8', '5', '34', '10', '0'])
  // Accepts the first three proposals, which leaves the focus on the salt.
  await page.typeByHand('Enter', 'Enter', 'Enter')
  await sellAtTill(page, { A_MILK: 1, D_SALT: 1 })
  // The milk was already counted, so its 8 stays although one more was sold. The salt isn't
  // counted yet, and its proposal follows the sale to 9.
  await seeCounts(page, ['8', '5', '34', '9', '0'])
  // The 7 replaces the proposal for the salt, and the second Enter accepts 0 for the dates.
  await page.typeByHand('7', 'Enter', 'Enter') // the proposed 9 had changed under the focus
  await page.see(fill(counting.progress.ar, { count: 5, total: 5 }))
  await seeCounts(page, ['8', '5', '34', '7', '0'])
  await sellAtTill(page, { D_SALT: 3 })
  await page.click('button', inventory.completeStocktake.ar)
  await page.see(inventory.noOpenStocktake.ar)

  // The salt was counted as 7 when 9 were expected, so -2 is booked, and 10 - 1 - 3 - 2 = 4
  // remain. The dates go from -3 to 0, which books 3. Milk, rice and tea matched when counted and
  // get no movement; the milk sold afterwards just lowers 8 to 7.
  expect(await page.evaluate(`(${readStockInPage})()`)).toEqual({
    stock: { A_MILK: 7, B_RICE: 5, C_TEA: 34, D_SALT: 4, E_DATES: 0 },
    booked: { D_SALT: -2, E_DATES: 3 },
  })
})

const seeCounts = (page: Page, counts: readonly string[]) =>
  expect.poll(() => page.evaluate(`(${countsInPage})()`)).toEqual(counts)

/**
 * Everything costs 1, so the number of pieces is also the amount to pay: 2 + 5 + 13 = 20. At least
 * one item is needed, as reduce has no initial value.
 */
const sellAtTill = (page: Page, goods: Readonly<Record<string, number>>) =>
  sell(page, { goods, payments: [{ method: 'card', amount: Object.values(goods).reduce((a, b) => a + b) }] })

// these functions are serialized and run in the page, so they must not use outer variables

async function stockInPage(): Promise<void> {
  if (!desktopApi) throw new Error('The page has no desktop API')
  const [unit] = await desktopApi.units.list({})
  // Created one after another, in the order in which the expected counts are written.
  for (const sku of ['A_MILK', 'B_RICE', 'C_TEA', 'D_SALT', 'E_DATES'])
    await desktopApi.products.create({
      sku,
      name: sku,
      unitId: unit?.id ?? '',
      purchasePrice: 1,
      sellingPrice: 1,
      initialStock: 10,
    })
}

async function receiveTeaInPage(quantity: number): Promise<void> {
  const { items = [] } = (await desktopApi?.products.list({ search: 'C_TEA' })) ?? {}
  await desktopApi?.inventory.receive({ productId: items[0]?.id ?? '', quantity })
}

function countsInPage(): string[] {
  // Reads the fields' current values, which include proposals and typed digits; the text of the
  // cells would hold neither.
  return [...document.querySelectorAll<HTMLInputElement>('td input')].map(({ value }) => value)
}

async function readStockInPage() {
  if (!desktopApi) throw new Error('The page has no desktop API')
  const { items } = await desktopApi.inventory.list({})
  // Limited to stocktake movements, so sales and receipts don't appear. Keyed by SKU below, a
  // second movement for the same product would replace the first.
  const movements = await desktopApi.inventory.listMovements({ type: 'stocktake' })
  return {
    stock: Object.fromEntries(items.map(({ sku, quantityOnHand }) => [sku, quantityOnHand])),
    booked: Object.fromEntries(
      movements.items.map(({ productSku, quantityDelta }) => [productSku, quantityDelta]),
    ),
  }
}

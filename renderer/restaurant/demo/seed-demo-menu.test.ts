/*
 * Tests the seed against a test shop and not against mocked calls. openCafe replaces the global
 * desktopApi with one that passes requests to the shop's router, so the seed and the test work on
 * the same data. Covered are a first run, a repeated run and one that breaks off, and that the
 * drawings exist as files.
 */
import { existsSync } from 'node:fs'
import { expect, test, vi } from 'vitest'
import { createDesktopApi, type Invoke } from '#bridge/desktop-api.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { DEMO_MENU_ITEMS } from './demo-menu.ts'
import { seedDemoMenu } from './seed-demo-menu.ts'

async function openCafe() {
  const shop = await openTestShop()
  const invoke: Invoke = ({ channel }, payload, key) => shop.router.request(channel, payload, () => {}, key)
  vi.stubGlobal(
    'desktopApi',
    createDesktopApi(invoke, () => () => {}),
  )
  // Sorted by SKU, so the first item is DEMO-001, the coffee.
  const demoItems = async () =>
    (await shop.request('products:list', { search: 'DEMO-', sortBy: 'sku' })).items
  return { ...shop, demoItems }
}

const seed = (onProgress?: (done: number, total: number) => void) =>
  seedDemoMenu({
    // The drawing's name in base 64 serves as image data, which spares the test a canvas.
    pictureOf: async ({ drawing }) => ({ mimeType: 'image/jpeg', data: btoa(drawing) }),
    onProgress,
  })

test('the demo menu brings its items with their pictures, and only the categories that are missing', async () => {
  const cafe = await openCafe()
  // Has the name of a demo category, so the seed must reuse it.
  const sweets = await cafe.request('categories:create', { name: 'حلويات' })
  const progress = vi.fn()
  expect(await seed(progress)).toEqual({ created: 12, skipped: 0 })
  expect(progress.mock.calls).toEqual(DEMO_MENU_ITEMS.map((_, index) => [index + 1, 12]))

  const items = await cafe.demoItems()
  // The seed sends no purchase price: the shop supplies the 10.43, and hasPurchasePrice stays
  // false.
  expect(items[0]).toMatchObject({
    sku: 'DEMO-001',
    name: 'Arabic Coffee',
    nameAr: 'قهوة عربية',
    category: { name: 'مشروبات ساخنة' },
    sellingPrice: 12,
    purchasePrice: 10.43,
    hasPurchasePrice: false,
    itemKind: 'sale',
    isActive: true,
    hasImage: true,
    barcodes: [{ barcode: 'DEMO-001', isPrimary: true }],
  })
  expect(items.filter(({ category }) => category?.id === sweets.id)).toHaveLength(4)
  expect(await cafe.request('categories:list', {})).toHaveLength(3)
})

test('behind a hundred other products, a second run finds the demo items and leaves a deleted one deleted', async () => {
  const cafe = await openCafe()
  await seed()
  const [coffee] = await cafe.demoItems()
  await cafe.request('products:disable', coffee?.id)
  const other = { unitId: coffee?.unit.id, purchasePrice: 1, sellingPrice: 2 }
  // A-0 to A-99 sort before DEMO-001 and would fill a page of 100, if the seed listed products
  // without its search.
  for (let number = 0; number < 100; number++)
    await cafe.request('products:create', { ...other, sku: `A-${number}`, name: `Aaa ${number}` })

  expect(await seed()).toEqual({ created: 0, skipped: 12 })
  expect((await cafe.demoItems())[0]).toMatchObject({ sku: 'DEMO-001', isActive: false })
})

test('a refusal stops the seed, and the next run adds the rest', async () => {
  const cafe = await openCafe()
  const sweets = await cafe.request('categories:create', { name: 'حلويات' })
  // The seed still finds the disabled category and uses its id, so the shop refuses the first
  // sweet.
  await cafe.request('categories:disable', sweets.id)
  await expect(seed()).rejects.toThrow('The selected category was not found.')
  await cafe.request('categories:enable', sweets.id)
  // The eight drinks come before the sweets and were already created, which leaves four.
  expect(await seed()).toEqual({ created: 4, skipped: 8 })
})

test('every item has its drawing', () => {
  const isDrawn = (drawing: string) => existsSync(new URL(`./dishes/${drawing}.svg`, import.meta.url))
  expect(DEMO_MENU_ITEMS.filter(({ drawing }) => !isDrawn(drawing))).toEqual([])
})

import type { Page } from '../window/page.ts'

export const MENU_ITEMS = 500

/** Fills a café's menu, and returns the mean length of its pictures in Base64. The owner must be signed in. */
export const fillBigMenu = (page: Page, hasPictures: boolean): Promise<number> =>
  page.evaluate(`(${fillInPage})(${MENU_ITEMS}, ${hasPictures})`)

/** Serialized and run in the page, so it must not use outer variables. */
async function fillInPage(count: number, hasPictures: boolean): Promise<number> {
  if (!desktopApi) throw new Error('The page has no desktop API')
  const canvas = Object.assign(document.createElement('canvas'), { width: 640, height: 480 })
  const context = canvas.getContext('2d', { willReadFrequently: true })
  if (!context) throw new Error('The page has no canvas')

  /** As the item dialog saves a photo, and as detailed. No two are alike, or the browser would decode only one. */
  const photo = (index: number): string => {
    for (const [side, patches] of [
      [640, 4],
      [90, 60],
      [14, 2500],
    ] as const)
      for (let patch = 0; patch < patches; patch++) {
        context.fillStyle = `hsl(${index * 47 + Math.random() * 60} 60% ${20 + Math.random() * 65}% / 0.7)`
        context.fillRect(Math.random() * 640 - side / 2, Math.random() * 480 - side / 2, side, side)
      }
    return canvas.toDataURL('image/jpeg', 0.75).split(',')[1] ?? ''
  }

  const [unit] = await desktopApi.units.list({})
  let characters = 0
  for (let index = 0; index < count; index++) {
    const number = String(index).padStart(3, '0')
    const imageData = hasPictures ? photo(index) : null
    characters += imageData?.length ?? 0
    await desktopApi.products.create({
      sku: `MENU-${number}`,
      name: `Dish ${number}`,
      nameAr: `طبق ${number}`,
      unitId: unit?.id ?? '',
      purchasePrice: 1,
      sellingPrice: 5 + (index % 40),
      imageMimeType: hasPictures ? 'image/jpeg' : null,
      imageData,
    })
  }
  return characters / count
}

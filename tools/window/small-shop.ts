import type { BusinessTrack } from '#contract/business-track.ts'
import type { RunningApplication } from './application.ts'
import type { Page } from './page.ts'

export const OWNER = { username: 'owner', password: 'open sesame' }

export const chooseRetail = (application: RunningApplication): Promise<Page> =>
  chooseTrack(application, 'retail')

/** Chooses the business, and waits for the restart. */
export async function chooseTrack(
  { page, restarted }: RunningApplication,
  track: BusinessTrack,
): Promise<Page> {
  // not awaited in the page: on a busy machine the window closes before the answer gets there
  await page.evaluate(`void desktopApi.settings.setTrack({ track: '${track}' })`)
  return await restarted()
}

/** A store with its staff and goods, and the owner signed in. */
export async function stockedShop(application: RunningApplication): Promise<Page> {
  const page = application.startTrack === 'retail' ? application.page : await chooseRetail(application)
  await employ(page)
  await signIn(page)
  await stockShelves(page)
  return page
}

/** Creates the administrator, two employees and a custom role; nobody is signed in afterwards. */
export async function employ(page: Page): Promise<void> {
  await page.evaluate(`(${employInPage})(${JSON.stringify(OWNER)})`)
}

/** Creates a few products with names in both languages; the owner must be signed in. */
export async function stockShelves(page: Page): Promise<void> {
  await page.evaluate(`(${stockInPage})()`)
}

/** All employees have the owner's password; "huda" is the cashier. */
export async function signIn(page: Page, username = OWNER.username): Promise<void> {
  await page.evaluate(`desktopApi.auth.login(${JSON.stringify({ ...OWNER, username })})`)
  await page.reload()
}

/** Serialized and run in the page, so it must not use outer variables. */
async function employInPage(owner: typeof OWNER): Promise<void> {
  if (!desktopApi) throw new Error('The page has no desktop API')
  const { auth, roles, users } = desktopApi
  const { password } = owner
  await auth.bootstrap({ ...owner, displayName: 'سامي الحربي', confirmPassword: password })
  const stockKeeper = await roles.create({
    key: 'stock-keeper',
    name: 'Stock keeper',
    description: 'Receives goods and counts them',
  })
  await roles.updatePermissions({
    roleId: stockKeeper.id,
    permissionKeys: ['auth.login', 'auth.session.restore', 'products.read', 'inventory.read'],
  })
  const cashier = (await roles.list()).find(({ key }) => key === 'cashier')
  if (!cashier) throw new Error('There is no role of cashiers')
  await users.create({ username: 'huda', displayName: 'هدى العتيبي', password, roleIds: [cashier.id] })
  await users.create({ username: 'omar', displayName: 'Omar Khan', password, roleIds: [stockKeeper.id] })
  await auth.logout()
}

/** Serialized and run in the page, so it must not use outer variables. */
async function stockInPage(): Promise<void> {
  if (!desktopApi) throw new Error('The page has no desktop API')
  const { brands, categories, products, units } = desktopApi
  const piece = (await units.list({})).find(({ symbol }) => symbol === 'pc')
  if (!piece) throw new Error('There is no unit of pieces')
  const dairy = await categories.create({ name: 'ألبان وأجبان' })
  const maker = await brands.create({ name: 'Green Valley' })
  const goods: [sku: string, name: string, nameAr: string, price: number, stock: number][] = [
    ['MILK-1L', 'حليب كامل الدسم 1 لتر', 'حليب كامل الدسم 1 لتر', 6.5, 48],
    ['YOG-170', 'Greek yoghurt with honey and walnuts, family pack of six cups', 'زبادي يوناني', 21.95, 12],
    ['LABNEH', 'لبنة', 'لبنة', 9, 30],
    ['HALLOUMI', 'Halloumi', 'جبن حلوم', 18.75, 0],
    ['BUTTER-2', 'Butter, unsalted', 'زبدة غير مملحة', 13.5, 25],
  ]
  for (const [index, [sku, name, nameAr, sellingPrice, initialStock]] of goods.entries())
    await products.create({
      sku,
      name,
      nameAr,
      unitId: piece.id,
      categoryId: dairy.id,
      brandId: maker.id,
      purchasePrice: sellingPrice / 2,
      sellingPrice,
      initialStock,
      minStock: 5,
      barcodes: [{ barcode: `628100000001${index}`, isPrimary: true }],
    })
}

import type { RunningApplication } from './application.ts'
import type { Page } from './page.ts'

const OWNER = { username: 'owner', password: 'open sesame' }

/** Makes a new installation a retail shop, which starts the application again. */
export async function chooseRetail({ page, restarted }: RunningApplication): Promise<Page> {
  await page.evaluate(`desktopApi.settings.setTrack({ track: 'retail' })`)
  return await restarted()
}

/** Gives a new shop its administrator, two employees and a role of its own; nobody is signed in afterwards. */
export async function employ(page: Page): Promise<void> {
  await page.evaluate(`(${employInPage})(${JSON.stringify(OWNER)})`)
}

export async function signIn(page: Page): Promise<void> {
  await page.evaluate(`desktopApi.auth.login(${JSON.stringify(OWNER)})`)
  await page.reload()
}

/** Its text is sent to the page, so it uses nothing from outside itself. */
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
    permissionKeys: ['products.read', 'inventory.read'],
  })
  const cashier = (await roles.list()).find(({ key }) => key === 'cashier')
  if (!cashier) throw new Error('There is no role of cashiers')
  await users.create({ username: 'huda', displayName: 'هدى العتيبي', password, roleIds: [cashier.id] })
  await users.create({ username: 'omar', displayName: 'Omar Khan', password, roleIds: [stockKeeper.id] })
  await auth.logout()
}

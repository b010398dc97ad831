/*
 * Follows a new shop through three starts on one folder: choosing the business mode and creating
 * the administrator, then adding a cashier, then signing in as each of them. Every start is
 * stopped before the next opens the folder, and what it saved is the starting point of the
 * following one. The two variants run at the same time, in separate folders, and cover both
 * directions and both business modes.
 */
import { test } from 'vitest'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { auth } from '#renderer/access/auth-labels.ts'
import { users } from '#renderer/access/users-labels.ts'
import { cafeRegister } from '#renderer/restaurant/register/cafe-register-labels.ts'
import { register } from '#renderer/sales/register/register-labels.ts'
import {
  BUSINESS_MODE_CONFIGS,
  type BusinessMode,
  getShellRoute,
  type RouteId,
  routePhaseLabel,
} from '#renderer/shell/routes.ts'
import { type Direction, type Label, shellLabel } from '#renderer/ui/language.ts'
import { startApplication } from '../window/application.ts'
import type { Page } from '../window/page.ts'

const PASSWORD = 'open sesame'

test.concurrent.each<[Direction, BusinessMode]>([
  ['rtl', 'retail'],
  ['ltr', 'restaurant'],
])('a shop opens for the first time and takes on a cashier (%s, %s)', async (direction, mode) => {
  // Labels are looked up in the variant's direction, so the same steps drive the Arabic and the
  // English page.
  const t = (label: Label) => shellLabel(label, direction)
  const entry = (id: RouteId) => t(getShellRoute(id).label)
  const closedEntry = (id: RouteId) => `${entry(id)} — ${routePhaseLabel(id, direction)}`
  const signIn = async (page: Page, username: string) => {
    await page.type('textbox', t(auth.username), username)
    await page.type('textbox', t(auth.password), PASSWORD)
    await page.click('button', t(auth.signIn))
  }
  const signOut = async (page: Page) => {
    await page.click('button', t(auth.logout))
    await page.within('dialog', t(auth.logout)).click('button', t(auth.logout))
    // Waiting for the form lets the next step type or stop without racing the sign-out.
    await page.see(t(auth.signInDescription))
  }
  const folder = temporaryFolder()

  await using firstStart = await startApplication({ folder })
  // The page opens in Arabic. English has to be chosen before any t() label is used in the ltr
  // variant, or those labels would not be found.
  if (direction === 'ltr') await firstStart.page.click('button', 'English')
  await firstStart.page.click('button', t(BUSINESS_MODE_CONFIGS[mode].label))

  // Choosing the mode restarts the application, so the steps continue on the page returned here
  // and no longer on firstStart.page.
  const founders = await firstStart.restarted()
  await founders.type('textbox', t(auth.username), 'owner')
  await founders.type('textbox', t(auth.displayName), 'نورة السالم')
  await founders.type('textbox', t(auth.password), PASSWORD)
  await founders.type('textbox', t(auth.confirmPassword), PASSWORD)
  await founders.click('button', t(auth.createAdministratorButton))
  await signOut(founders)
  // Within one run the sign-out has to survive a reload, in contrast to the new start below.
  await founders.reload()
  await founders.see(t(auth.signInDescription))
  // `await using` would dispose of this application only at the end of the test, too late for the
  // second start on the same folder.
  await firstStart.stop()

  // a new start forgets the sign-out, and the only user needs no password
  await using secondStart = await startApplication({ folder })
  const owners = secondStart.page
  await owners.click('button', entry('users'))
  await owners.click('button', t(users.createEmployee))
  const form = owners.within('dialog', t(users.createEmployee))
  await form.type('textbox', t(users.username), 'Sami')
  await form.type('textbox', t(users.displayName), 'Sami Nasser')
  await form.type('textbox', t(users.password), PASSWORD)
  await form.click('button', t(users.saveChanges))
  // No role is picked in the form, so Cashier is what a new employee gets by default.
  await owners.within('row', '@sami').see(t({ en: 'Cashier', ar: 'كاشير' }))
  await owners.reload()
  await owners.click('button', entry('users'))
  await owners.see('@sami')
  await secondStart.stop()

  await using thirdStart = await startApplication({ folder })
  const { page } = thirdStart
  // With two users in the shop the start asks who is there, unlike the second start.
  await page.see(t(auth.signInDescription))
  await signIn(page, 'sami')
  // a cashier may not open the dashboard, so lands on the register
  const opening = mode === 'retail' ? register.waitingForInput : cafeRegister.emptyCart
  await page.within('main', entry('register')).see(t(opening))
  for (const id of ['dashboard', 'users', 'audit'] as const) await page.find('button', closedEntry(id))
  await signOut(page)

  await signIn(page, 'owner')
  await page.click('button', entry('audit'))
  await page.see('auth.login.success')

  // a session that ends mid-work leads back to the sign-in form
  await page.evaluate('desktopApi.auth.logout()')
  await page.click('button', entry('users'))
  await page.see(t(auth.signInDescription))
})

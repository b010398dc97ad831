/*
 * Plays a phone with plain HTTP requests to the sync port, while the application's window shows
 * the codes. The token from the first pairing runs through the story: it opens the products, has
 * to turn up again in the QR code, and is refused after the lockout. Whenever a code is replaced
 * or withdrawn, the test waits for the old one to leave the page. At the end a role gets other
 * permissions, and omar signs in to see what the page then leaves out.
 */
import { PNG } from 'pngjs'
import { expect, test } from 'vitest'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { pairing } from '#renderer/remote/pairing-labels.ts'
import { sync } from '#renderer/remote/sync-labels.ts'
import { workspace } from '#renderer/remote/workspace-labels.ts'
import { settings } from '#renderer/settings/section-labels.ts'
import { settingsFields } from '#renderer/settings/settings-labels.ts'
import { getShellRoute } from '#renderer/shell/routes.ts'
import { scanQr } from '../paper/scan-qr.ts'
import { startApplication } from '../window/application.ts'
import { eventually, NotYet } from '../window/eventually.ts'
import { freePort } from '../window/hosted-shop.ts'
import type { Page } from '../window/page.ts'
import { employ, signIn } from '../window/small-shop.ts'

test('a phone pairs with the code that the settings show, or with the QR code beside it', async () => {
  // Chosen before the start, because the application learns its port from the environment and the
  // phone must call the same one.
  const port = await freePort()
  const environment = { POS_SYNC_PORT: String(port) }
  await using application = await startApplication({
    folder: temporaryFolder(),
    environment,
    track: 'retail',
  })
  const { page } = application
  // Gives the status beside the body, since fetch doesn't reject on a 401 and the test wants to
  // compare refusals too.
  const phone = async (path: string, request?: RequestInit) => {
    const answer = await fetch(`http://127.0.0.1:${port}/api/pos/sync${path}`, request)
    return [answer.status, await answer.json()]
  }
  await employ(page)
  await signIn(page)
  await openPairing(page)
  await page.see(pairing.running.ar)
  await page.see(`:${port}`)
  const code = await codeOn(page)
  const [, { token }] = await phone('/pair', { method: 'POST', body: JSON.stringify({ code }) })
  const headers = { 'X-POS-Sync-Token': token }
  // Nothing has been stocked in this shop, so a paired phone gets an empty list.
  expect(await phone('/products', { headers })).toEqual([200, []])

  // the code is used up, so the QR code comes with a new one
  await page.click('button', pairing.showQr.ar)
  await page.find('image', 'QR')
  await page.gone(code)
  const picture = await page.evaluate<string>('document.querySelector("img[alt=QR]").src')
  // The source is a data URL: what follows its comma is the PNG in base64. If no QR code is found
  // in it, JSON.parse throws on the empty text and the test fails there.
  const scanned = scanQr(PNG.sync.read(Buffer.from(picture.split(',')[1] ?? '', 'base64')))?.data ?? ''
  expect(JSON.parse(scanned)).toMatchObject({ token })
  await page.click('button', pairing.newCode.ar)
  await page.see(pairing.qrOptional.ar)

  // a lost phone
  const lastCode = await codeOn(page)
  await page.click('button', pairing.lockOut.ar)
  // The button on the page and the one that confirms in the dialog share a label, so the second
  // click has to be confined to the dialog.
  await page.within('dialog', pairing.lockOut.ar).click('button', pairing.lockOut.ar)
  await page.see(pairing.lockedOut.ar)
  await page.gone(lastCode)
  expect(await phone('/products', { headers })).toEqual([401, { error: 'UNAUTHORIZED' }])

  // whoever may only read the settings is offered nothing that would be refused
  await page.evaluate(`(${letStockKeepersReadSettings})()`)
  await signIn(page, 'omar')
  await openPairing(page)
  // Called for its wait alone: the checks for absence below would also pass on a page that hasn't
  // been drawn yet.
  await codeOn(page)
  await page.see(workspace.managerOnly)
  await page.gone(sync.title.ar)
  expect(await page.evaluate('document.querySelector("main [role=alert]")')).toBeNull()
})

async function openPairing(page: Page): Promise<void> {
  await page.click('button', getShellRoute('settings').label.ar)
  await page.within('group', settingsFields.settingsTitle.ar).click('button', settings.mobilePairing.ar)
}

const codeOn = (page: Page): Promise<string> =>
  eventually(async () => {
    // Takes six digits that stand alone, so a port of five digits or a barcode of thirteen is
    // passed over. Without a match, NotYet asks for another look.
    const [code] = /\b\d{6}\b/.exec(await page.evaluate('document.querySelector("main").innerText')) ?? []
    if (!code) throw new NotYet('No pairing code is shown')
    return code
  })

/** Serialized and run in the page, so it must not use outer variables. */
async function letStockKeepersReadSettings(): Promise<void> {
  if (!desktopApi) throw new Error('The page has no desktop API')
  const { roles } = desktopApi
  const role = (await roles.list()).find(({ key }) => key === 'stock-keeper')
  if (!role) throw new Error('There is no role of stock keepers')
  await roles.updatePermissions({
    roleId: role.id,
    permissionKeys: ['auth.login', 'auth.session.restore', 'settings.read'],
  })
}

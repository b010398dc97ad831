/*
 * Sells in the desktop application, moves the shop to a test hosting and goes on selling there.
 * The same stateOf reading is taken on the device and in the cloud page, and both must be equal.
 * One gateway receives the invoices of both places, so it can show whether the chain continues.
 * The steps depend on each other: the shop has to arrive, be installed and be started before the
 * hosting can forward to it and the application can reopen there.
 */
import { expect, test } from 'vitest'
import type { TrackResult } from '#contract/business-track.ts'
import type { SaleInvoiceListResult } from '#contract/sales.ts'
import type { ZatcaStatus } from '#contract/zatca-status.ts'
import { startTestGateway } from '#main/testing/gateway/test-gateway.ts'
import { startTestHosting } from '#main/testing/hosting/test-hosting.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { auth } from '#renderer/access/auth-labels.ts'
import { workspace as texts } from '#renderer/remote/workspace-labels.ts'
import { settings } from '#renderer/settings/section-labels.ts'
import { settingsFields } from '#renderer/settings/settings-labels.ts'
import { getShellRoute } from '#renderer/shell/routes.ts'
import { startApplication } from '../window/application.ts'
import { eventually, NotYet } from '../window/eventually.ts'
import { startHostedShop } from '../window/hosted-shop.ts'
import { environmentFor, onboardDevice } from '../window/onboarded-device.ts'
import type { Page } from '../window/page.ts'
import { sell } from '../window/shop-sales.ts'
import { OWNER, stockedShop } from '../window/small-shop.ts'
import { environmentForMoving } from '../window/test-hosting.ts'

const LABNEH = { goods: { LABNEH: 1 }, payments: [{ method: 'cash', amount: 9 }] } as const

test('a shop goes on at the hosting where it stopped on its device, with its staff, sales and invoice chain', async () => {
  await using gateway = await startTestGateway()
  await using hosting = await startTestHosting()
  const folder = temporaryFolder()
  // The application needs both sets of variables: one to report invoices to the gateway, the other
  // to find the hosting.
  const environment = { ...environmentFor(gateway), ...environmentForMoving(hosting, folder) }
  await using application = await startApplication({ folder, environment })
  const page = await stockedShop(application)
  await onboardDevice(page, gateway)
  await sell(page, LABNEH)
  await sell(page, LABNEH)
  // Invoices reach the gateway some time after the sale. Reading the state before both are there
  // could catch the device at an earlier counter, and the comparison after the move would mean
  // little.
  await expect.poll(() => gateway.invoices('production')).toHaveLength(2)
  const before = await stateOf(page)
  expect(before).toMatchObject({
    track: 'retail',
    device: { currentIcv: 2 },
    invoices: ['INV-000002', 'INV-000001'],
  })

  await page.click('button', getShellRoute('settings').label.ar)
  await page.within('group', settingsFields.settingsTitle.ar).click('button', settings.mobilePairing.ar)
  await page.click('button', texts.move)
  // The application asks before it moves anything. The question must name the host that the shop
  // goes to, and the move waits for the answer.
  const question = await application.nextDialog()
  expect(question.args.join()).toContain(new URL(hosting.url).host)
  question.accept()

  // The upload takes a while, so the list of workspaces is asked again until the first one is
  // there.
  const workspace = await eventually(async () => {
    const [arrived] = hosting.workspaces
    if (!arrived) throw new NotYet('No shop came to the hosting')
    return arrived
  })
  const hosted = temporaryFolder()
  hosting.install(workspace, hosted)
  // The shop runs on its own port but is reached through the hosting, so it is given the hosting's
  // address as its origin and the workspace's path for its cookies.
  await using shop = await startHostedShop({
    folder: hosted,
    origin: hosting.url,
    environment: { ...environmentFor(gateway), KOLVEN_COOKIE_PATH: workspace.path },
  })
  // The port is known once the shop has started, so forwarding can't be set up earlier.
  hosting.serve(workspace, shop.port)
  const cloud = await application.restarted(hosting.url)
  await cloud.type('textbox', auth.username.ar, OWNER.username)
  await cloud.type('textbox', auth.password.ar, OWNER.password)
  await cloud.click('button', auth.signIn.ar)
  await cloud.click('button', getShellRoute('invoices').label.ar)
  await cloud.see('INV-000002')
  // The owner signs in with the credentials from the device, and track, device state and invoice
  // list must be exactly what they were.
  expect(await stateOf(cloud)).toEqual(before)

  await sell(cloud, LABNEH)
  await expect.poll(() => gateway.invoices('production')).toHaveLength(3)
  const [, second, third] = gateway.invoices('production')
  // The third invoice must carry counter 3 and the hash of the second, which was issued on the
  // device. A chain begun anew would fail on both.
  expect(third).toMatchObject({ counter: 3, previousHash: second?.invoiceHash })
})

/**
 * It reads through desktopApi, which the page offers on the device and at the hosting alike, so
 * one function serves both sides of the comparison.
 */
async function stateOf(page: Page) {
  const { device } = await page.evaluate<ZatcaStatus>('desktopApi.zatca.status()')
  const { items } = await page.evaluate<SaleInvoiceListResult>('desktopApi.sales.listInvoices({})')
  const { track } = await page.evaluate<TrackResult>('desktopApi.settings.getTrack()')
  return { track, device, invoices: items.map(({ invoiceNumber }) => invoiceNumber) }
}

/*
 * Photographs the whole application by leading one shop through its life: from the first start
 * through selling, buying and e-invoices in trouble to a change into a café. Each stage works on
 * the data that the earlier ones left, so their order matters. The application runs against a test
 * gateway and a test platform, with its data in a temporary folder. Papers are photographed last,
 * outside that run.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { startTestGateway } from '#main/testing/gateway/test-gateway.ts'
import { startTestPlatform } from '#main/testing/platform/test-platform.ts'
import { ensureBrowser } from './browser.ts'
import { buildWhenStale } from './build.ts'
import { photographPaper } from './paper/photograph-paper.ts'
import { root } from './root.ts'
import { attempt } from './screenshots/attempt.ts'
import { photographBuying } from './screenshots/buying-views.ts'
import { photographCafe } from './screenshots/cafe-views.ts'
import { photographOnboarding } from './screenshots/onboarding-views.ts'
import { photographOnline } from './screenshots/online-views.ts'
import { allTaken, photograph, takesAll, unknownWords } from './screenshots/photographer.ts'
import { PORTAL_VIEWS } from './screenshots/portal-views.ts'
import { VIEWS } from './screenshots/views.ts'
import { startApplication } from './window/application.ts'
import { environmentFor } from './window/onboarded-device.ts'
import { environmentForOrdering } from './window/ordering-platform.ts'
import { openTheDesk } from './window/shop-desk.ts'
import { tradeForADay } from './window/shop-sales.ts'
import { chooseRetail, chooseTrack, employ, signIn, stockShelves } from './window/small-shop.ts'
import { sellIntoTrouble } from './window/troubled-e-invoices.ts'

ensureBrowser()
await buildWhenStale()
// A run for some views only leaves the other pictures in place.
if (takesAll) rmSync(join(root, 'screenshots'), { recursive: true, force: true })
const folder = mkdtempSync(join(tmpdir(), 'kolvenpos-screenshots-'))
try {
  // `attempt` notes a failure instead of throwing it, so the papers below still get their turn and
  // the command fails at its end.
  await attempt('every page after the last one taken', photographShop)
} finally {
  rmSync(folder, { recursive: true, force: true })
}
// what is no view may be a paper
if (takesAll || unknownWords().length > 0) await photographPaper(unknownWords())

async function photographShop(): Promise<void> {
  // These close in reverse order when the function ends: first the application, then the two
  // servers it talks to. Only after that does the caller delete the folder.
  await using gateway = await startTestGateway()
  await using platform = await startTestPlatform({ durable: true })
  const environment = { ...environmentFor(gateway), ...environmentForOrdering(platform, folder) }
  await using application = await startApplication({ folder, environment })
  // The first three views need no steps: each is the page on which the application stands at that
  // moment, and the next call leaves it.
  const onFirstPage = async () => {}
  await photograph(application.page, [{ name: 'business-choice', open: onFirstPage }])
  const page = await chooseRetail(application)
  await photograph(page, [{ name: 'first-administrator', open: onFirstPage }])
  await employ(page)
  await photograph(page, [{ name: 'sign-in', open: onFirstPage }])
  await signIn(page)
  await stockShelves(page)
  await openTheDesk(page)
  await tradeForADay(page)
  await photograph(page, VIEWS)
  // Once every wanted view is taken, the slow stages that follow are spared.
  if (allTaken()) return
  await photographBuying(page)
  await photographOnboarding(page, gateway)
  await sellIntoTrouble(page, gateway)
  await photograph(page, PORTAL_VIEWS)
  if (allTaken()) return

  // `application.page` is the page from the start; the shop has gone on with the one that
  // `chooseRetail` returned.
  const cafe = await chooseTrack({ ...application, page }, 'cafe')
  await photographCafe(cafe, folder)
  await photographOnline(cafe, platform)
}

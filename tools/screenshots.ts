import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { ensureBrowser } from './browser.ts'
import { buildWhenStale } from './build.ts'
import { photographPaper } from './paper/photograph-paper.ts'
import { root } from './root.ts'
import { photograph } from './screenshots/photographer.ts'
import { CAFE_VIEWS, VIEWS } from './screenshots/views.ts'
import { startApplication } from './window/application.ts'
import { openTheDesk } from './window/shop-desk.ts'
import { tradeForADay } from './window/shop-sales.ts'
import { chooseRetail, chooseTrack, employ, signIn, stockShelves } from './window/small-shop.ts'

ensureBrowser()
await buildWhenStale()
rmSync(join(root, 'screenshots'), { recursive: true, force: true })
const folder = mkdtempSync(join(tmpdir(), 'kolvenpos-screenshots-'))
try {
  await using application = await startApplication({ folder })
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

  const cafe = await chooseTrack({ ...application, page }, 'cafe')
  await employ(cafe)
  await signIn(cafe)
  await photograph(cafe, CAFE_VIEWS)
} finally {
  rmSync(folder, { recursive: true, force: true })
}
await photographPaper()

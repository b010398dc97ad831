// Run by itself: node tools/screenshots/recovery-views.ts

import { join } from 'node:path'
import { recovery } from '#renderer/recovery/recovery-labels.ts'
import { bannerActions } from '#renderer/shell/banner-texts.ts'
import { installDamagedShop } from '../window/damaged-shop.ts'
import { installShopWithoutLog, removeShop } from '../window/lost-data.ts'
import { signIn } from '../window/small-shop.ts'
import { installNewCafe } from '../window/strange-backup.ts'
import { photographAlone } from './photograph-alone.ts'
import { photograph } from './photographer.ts'

// The installer's result is dropped, because the preparation has to return nothing. The calls in
// this module await each other, so only one shop is open at a time.
await photographAlone(
  async folder => void (await installDamagedShop(folder)),
  page => photograph(page, [{ name: 'recovery', open: (_, text) => page.see(text(recovery.whatIsMissing)) }]),
)

await photographAlone(
  async folder => {
    // The damaged shop is installed first and then removed, so that what remains in the folder is
    // what a lost shop leaves behind.
    await installDamagedShop(folder)
    removeShop(folder)
  },
  page =>
    photograph(page, [{ name: 'recovery-gone', open: (_, text) => page.see(text(recovery.maybeStrange)) }]),
)

await photographAlone(installNewCafe, page =>
  photograph(page, [{ name: 'new-business', open: (_, text) => page.see(text(recovery.maybeStrange)) }]),
)

// The origin lies inside the temporary folder and so is deleted together with it.
await photographAlone(
  folder => installShopWithoutLog(join(folder, 'origin'), folder),
  async page => {
    // The banner is looked for after signing in, unlike the recovery screens above, which show
    // without it.
    await signIn(page)
    await photograph(page, [
      { name: 'missing-sales', open: (_, text) => page.see(text(bannerActions['confirm-missing-sales'])) },
    ])
  },
)

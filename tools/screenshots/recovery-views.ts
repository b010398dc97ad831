// Run by itself: node tools/screenshots/recovery-views.ts

import { recovery } from '#renderer/recovery/recovery-labels.ts'
import { installDamagedShop } from '../window/damaged-shop.ts'
import { photographAlone } from './photograph-alone.ts'
import { photograph } from './photographer.ts'

await photographAlone(
  async folder => void (await installDamagedShop(folder)),
  page => photograph(page, [{ name: 'recovery', open: (_, text) => page.see(text(recovery.whatIsMissing)) }]),
)

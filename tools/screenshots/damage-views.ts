// Run by itself: node tools/screenshots/damage-views.ts

import { auth } from '#renderer/access/auth-labels.ts'
import { findBackup } from '#renderer/recovery/use-damage.ts'
import { damageOpenStore } from '../window/damaged-shop.ts'
import { employ, signIn } from '../window/small-shop.ts'
import { photographAlone } from './photograph-alone.ts'
import { photograph } from './photographer.ts'

// The damage is done while the application runs and someone is signed in, since the first picture
// is of a signed-in page.
await photographAlone('retail', async (page, folder) => {
  await employ(page)
  await signIn(page)
  damageOpenStore(folder, 'Sale')
  // Reads sales so that the application comes upon the damage. The call may fail, and that must
  // not end the run.
  await page.evaluate('desktopApi.sales.listInvoices({}).catch(() => {})')
  await photograph(page, [{ name: 'damage', open: (_, text) => page.see(text(findBackup)) }])
  await page.evaluate('desktopApi.auth.logout()')
  await photograph(page, [
    { name: 'damage-sign-in', open: (_, text) => page.see(text(auth.signInDescription)) },
  ])
})

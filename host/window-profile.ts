import { existsSync, mkdirSync, readlinkSync, rmSync, writeFileSync } from 'node:fs'
import { hostname } from 'node:os'
import { join } from 'node:path'

/** Makes the browser's profile folder ready for a start; only its owner may read it. */
export function prepareProfile(profile: string): void {
  const settings = join(profile, 'Default')
  mkdirSync(settings, { recursive: true, mode: 0o700 })
  if (!existsSync(join(settings, 'Preferences')))
    writeFileSync(join(settings, 'Preferences'), JSON.stringify(firstPreferences))
  removeForeignLock(join(profile, 'SingletonLock'))
}

/** The browser must neither offer to save a cashier's password nor suggest what the last one typed. */
const firstPreferences = {
  credentials_enable_service: false,
  credentials_enable_autosignin: false,
  profile: { password_manager_enabled: false },
  autofill: { profile_enabled: false, credit_card_enabled: false },
  translate: { enabled: false },
}

/** After a power cut and a new machine name, the browser would take its own old lock for another machine's. */
function removeForeignLock(lock: string): void {
  let holder: string
  try {
    holder = readlinkSync(lock)
  } catch {
    return // no lock, or a platform that keeps none
  }
  if (!holder.startsWith(`${hostname()}-`)) rmSync(lock)
}

import { mkdirSync, readFileSync, readlinkSync, rmSync, writeFileSync } from 'node:fs'
import { hostname } from 'node:os'
import { join } from 'node:path'

/** Makes the browser's profile folder ready for a start; only its owner may read it. */
export function prepareProfile(profile: string): void {
  const settings = join(profile, 'Default')
  mkdirSync(settings, { recursive: true, mode: 0o700 })
  const file = join(settings, 'Preferences')
  writeFileSync(file, JSON.stringify({ ...storedPreferences(file), ...ourPreferences }))
  removeForeignLock(join(profile, 'SingletonLock'))
}

/** Set again at every start: the window has no menu or key that would undo a change to them. */
const ourPreferences = {
  // the browser must neither offer to save a cashier's password nor suggest what the last one typed
  credentials_enable_service: false,
  credentials_enable_autosignin: false,
  profile: { password_manager_enabled: false },
  autofill: { profile_enabled: false, credit_card_enabled: false },
  // a web site's download asks where to save; our own page goes through the save dialog
  download: { prompt_for_download: true },
  translate: { enabled: false },
  // nobody signs in to a browser that only shows a till, unless a policy wants it
  signin: { allowed: false, allowed_on_next_startup: false },
  // use the system's title bar (the browser's has a "Reload" menu), and drop the stored window bounds
  browser: { custom_chrome_frame: false, has_seen_welcome_page: true },
  partition: {}, // resets the zoom level
  settings: {}, // resets caret browsing
}

function storedPreferences(file: string): object {
  try {
    return JSON.parse(readFileSync(file, 'utf8'))
  } catch {
    return {} // the first start, or a file that the browser would discard as well
  }
}

/**
 * Removes a stale lock: after a crash and a hostname change, the browser would take it for another machine's.
 */
function removeForeignLock(lock: string): void {
  let holder: string
  try {
    holder = readlinkSync(lock)
  } catch {
    return // no lock, or a platform that keeps none
  }
  if (!holder.startsWith(`${hostname()}-`)) rmSync(lock)
}

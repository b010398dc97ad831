import { findBrowser } from '#host/find-browser.ts'
import { installDebianPackage } from './debian-package.ts'

/** Finds the browser that shows the window, or installs Debian's where the user may do that. */
export function ensureBrowser(): void {
  if (findBrowser()) return
  installDebianPackage('chromium', 'the browser that shows the window')
  if (findBrowser()) return
  console.error(
    'KOLVENPOS shows its window with Chromium, Chrome or Edge, and none is installed: install one (on Debian: sudo apt install chromium) and try again.',
  )
  process.exit(1)
}

import { spawnSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import { findBrowser } from '#host/find-browser.ts'

/** Finds the browser that shows the window, or installs Debian's where the user may do that. */
export function ensureBrowser(): void {
  if (findBrowser()) return
  if (process.getuid?.() === 0 && existsSync('/usr/bin/apt-get')) {
    console.error("Installing the browser that shows the window (Chromium, from the system's packages) …")
    if (!aptGet('install', '-y', 'chromium')) {
      aptGet('update')
      aptGet('install', '-y', 'chromium')
    }
    if (findBrowser()) return
  }
  console.error(
    'KOLVENPOS shows its window with Chromium, Chrome or Edge, and none is installed: install one (on Debian: sudo apt install chromium) and try again.',
  )
  process.exit(1)
}

function aptGet(...args: string[]): boolean {
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' }
  return spawnSync('apt-get', ['-qq', ...args], { env, stdio: ['ignore', 'ignore', 'inherit'] }).status === 0
}

/*
 * Starts a headless browser on a throwaway profile and returns a page whose requests are answered
 * by a local server. The browser is first reached at a `data:` page, so that requests are already
 * being intercepted when the address is loaded. `openPage` then attaches again, this time by the
 * address.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { browserArguments } from '#host/browser-arguments.ts'
import { startBrowser } from '#host/browser-process.ts'
import { findBrowser } from '#host/find-browser.ts'
import { attachToPage } from './attached-page.ts'
import { ANY_PORT, nextStart, portOf } from './browser-start.ts'
import { openPage, type Page } from './page.ts'
import { passRequestsOn } from './pass-requests-on.ts'

const FRAME = { title: 'Browser', width: 1440, height: 900, background: '#ffffff' }

export interface OpenBrowser extends AsyncDisposable {
  readonly page: Page
  close(): Promise<void>
}

/** Opens an HTTPS address in a fresh browser, whose requests are proxied to this loopback port. */
export async function openBrowser(address: string, serverPort: number): Promise<OpenBrowser> {
  const program = findBrowser()
  if (!program) throw new Error('No browser is installed')
  const profile = mkdtempSync(join(tmpdir(), 'kolvenpos-browser-'))
  const args = browserArguments(FRAME, { headless: true, debuggingPort: ANY_PORT })
  const browser = await startBrowser(program, profile, args)

  async function close(): Promise<void> {
    // The browser ends first, since a running one still uses its profile.
    await browser.close()
    rmSync(profile, { recursive: true, force: true, maxRetries: 5 })
  }
  try {
    const port = portOf(await nextStart(profile, ''))
    const blank = await attachToPage(port, 'data:')
    await passRequestsOn(blank, serverPort)
    await blank.send('Page.navigate', { url: address })
    return { page: await openPage(port, address), close, [Symbol.asyncDispose]: close }
  } catch (error) {
    // When a step fails the caller gets nothing to close, so the process and its profile are
    // released here.
    await close()
    throw error
  }
}

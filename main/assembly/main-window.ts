/*
 * Opens the application's window and connects it with the rest: requests of the page go to the
 * router, messages go back to the window, and closing it quits the process. The page comes from a
 * development server, from serveScreens or from the built files, in this order of preference. Its
 * address, content policy and right to reload depend on that choice.
 */
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { ChannelEntry } from '#contract/channel.ts'
import { channels } from '#contract/channels.ts'
import { buildRendererContentSecurityPolicy, readPageFile, recordWindowCrash } from '#main/runtime/index.ts'
import type { Application } from './application.ts'
import { startSelfChecks } from './self-checks/index.ts'
import { endFailedStart } from './start-failure.ts'
import { WINDOW_FRAME } from './window-frame.ts'

const ORIGIN = 'https://app.kolvenpos.localhost/'

/**
 * Opens the one window, which shows the application's own page and nothing else: the shop, unless `part` names another
 * part of it.
 */
export async function createWindow(application: Application, part = ''): Promise<void> {
  const { host, router, cloudMode, serveScreens } = application
  const built = join(host.folders.application, 'dist')
  // The || turns an empty variable into undefined. The ?? further down would take an empty string
  // for an address.
  const developmentPage = host.installed ? undefined : process.env.DEV_RENDERER_URL || undefined
  const window = await host.openWindow({
    ...WINDOW_FRAME,
    minimumWidth: 960,
    minimumHeight: 640,
    address: (developmentPage ?? ORIGIN) + part,
    serve: developmentPage
      ? undefined
      : (serveScreens ?? (path => readPageFile(join(built, 'screens'), path))),
    headers: { 'Content-Security-Policy': buildRendererContentSecurityPolicy(Boolean(developmentPage)) },
    bridgeScript: await readFile(join(built, 'bridge', 'bridge-script.js'), 'utf8'),
    developerTools: !host.installed,
    canReload: Boolean(developmentPage ?? serveScreens),
    // The window is looked up at each push, so a message that comes after closing is dropped. A
    // key that isn't a string counts as none.
    answer: (channel, [payload, key]) =>
      router.request(
        channel,
        payload,
        (name, message) => application.mainWindow?.push(name, message),
        typeof key === 'string' ? key : undefined,
      ),
    answeredInPieces: Object.values<ChannelEntry>(channels).flatMap(entry =>
      entry.answeredInPieces ? [entry.channel] : [],
    ),
    // Only https addresses go to the browser; a link of any other kind leads nowhere.
    onLeave: address => {
      if (/^https:\/\//i.test(address)) void host.openInBrowser(address)
    },
  })
  application.mainWindow = window
  // Not awaited, so this function returns while the page may still be loading; a load that fails
  // ends the start from here.
  window.loaded.catch(failure => endFailedStart(host, cloudMode, failure))
  window.onCrashed(recordWindowCrash)
  window.onClosed(() => {
    application.mainWindow = undefined
    // an open window of the ordering site would keep this process running, and no other one could start
    host.quit()
  })
  startSelfChecks(application, window)
}

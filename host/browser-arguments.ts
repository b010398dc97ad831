import { blankPageAddress } from './blank-page.ts'
import type { WindowFrame } from './desktop-host.ts'

interface BrowserSetting {
  readonly headless: boolean
  /** A port for other tools to attach to, next to the private pipe. */
  readonly debuggingPort?: string
}

/** The browser's command line: one app window, with its background features off. */
export function browserArguments(frame: WindowFrame, setting: BrowserSetting): string[] {
  return [
    '--remote-debugging-pipe',
    ...(setting.headless ? ['--headless'] : []),
    ...(setting.debuggingPort ? [`--remote-debugging-port=${setting.debuggingPort}`] : []),
    ...windowArguments(frame),
  ]
}

/** With the profile of a running browser, these open one more window in it. */
export const windowArguments = (frame: WindowFrame): string[] => [
  ...quiet,
  `--window-size=${frame.width},${frame.height}`,
  `--class=${frame.title}`,
  // the page stops while it moves new objects: with the usual 16 MB of them, a long table stops a scan for 60 ms
  '--js-flags=--max-semi-space-size=4',
  ...asRoot(),
  `--app=${blankPageAddress(frame)}`,
]

/** The command line of the browser that lays out documents: no window and no network. */
export const hiddenBrowserArguments = (): string[] => [
  ...quiet,
  '--remote-debugging-pipe',
  '--headless',
  '--no-startup-window',
  '--disable-gpu',
  '--hide-scrollbars',
  // text is then as wide when it is measured as when it is printed
  '--font-render-hinting=none',
  // a "preconnect" link opens its connection past the page's policy
  '--host-resolver-rules=MAP * ~NOTFOUND',
  '--no-proxy-server',
  ...asRoot(),
]

/** The sandbox doesn't run as root; --test-type hides the warning bar. */
const asRoot = (): string[] => (process.getuid?.() === 0 ? ['--no-sandbox', '--test-type'] : [])

const quiet = [
  '--no-first-run',
  '--no-default-browser-check',
  '--disable-default-apps',
  '--disable-extensions',
  '--disable-component-extensions-with-background-pages',
  '--disable-search-engine-choice-screen',
  '--disable-background-networking',
  '--disable-component-update',
  '--disable-domain-reliability',
  '--disable-field-trial-config',
  '--disable-breakpad',
  '--disable-sync',
  '--disable-quic',
  '--no-pings',
  '--hide-crash-restore-bubble',
  // on Windows the browser may relaunch itself as a new process, which loses our pipe
  '--edge-skip-compat-layer-relaunch',
  '--do-not-de-elevate',
  // a till must not be asked to unlock a keyring for passwords that it never saves
  '--password-store=basic',
  '--use-mock-keychain',
  // gestures must not navigate back or zoom
  '--overscroll-history-navigation=0',
  '--disable-pinch',
  '--lang=en-GB',
  '--accept-lang=en-GB',
  // a page restored from the back/forward cache would have lost its bridge
  // and a spare renderer is a whole process that waits for a second site, which our windows never open
  '--disable-features=Translate,BackForwardCache,MediaRouter,OptimizationHints,AutofillServerCommunication,SpareRendererForSitePerProcess',
]

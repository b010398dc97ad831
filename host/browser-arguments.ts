import { blankPageAddress } from './blank-page.ts'
import type { WindowFrame } from './desktop-host.ts'

export interface BrowserSetting {
  readonly headless: boolean
  /** A port for other tools to attach to, next to the private pipe. */
  readonly debuggingPort?: string
}

/** The browser's command line: one app window, with its background features off. */
export function browserArguments(frame: WindowFrame, setting: BrowserSetting): string[] {
  return [
    ...quiet,
    '--remote-debugging-pipe',
    `--window-size=${frame.width},${frame.height}`,
    `--class=${frame.title}`,
    ...(setting.headless ? ['--headless'] : []),
    ...(setting.debuggingPort ? [`--remote-debugging-port=${setting.debuggingPort}`] : []),
    // the sandbox doesn't run as root; --test-type hides the warning bar
    ...(process.getuid?.() === 0 ? ['--no-sandbox', '--test-type'] : []),
    `--app=${blankPageAddress(frame)}`,
  ]
}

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
  // date inputs follow their `lang` attribute, even if the browser only has en-US
  '--enable-features=LangAttributeAwareFormControlUI',
  // a page restored from the back/forward cache would have lost its bridge
  '--disable-features=Translate,BackForwardCache,MediaRouter,OptimizationHints,AutofillServerCommunication',
]

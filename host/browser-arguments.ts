import { blankPageAddress } from './blank-page.ts'
import type { WindowFrame } from './desktop-host.ts'

export interface BrowserSetting {
  readonly headless: boolean
  /** A port for other tools to attach to, next to the private pipe. */
  readonly debuggingPort?: string
}

/** The command line of a browser that shows one window of ours and otherwise keeps quiet. */
export function browserArguments(frame: WindowFrame, setting: BrowserSetting): string[] {
  return [
    ...quiet,
    '--remote-debugging-pipe',
    `--window-size=${frame.width},${frame.height}`,
    `--class=${frame.title}`,
    ...(setting.headless ? ['--headless'] : []),
    ...(setting.debuggingPort ? [`--remote-debugging-port=${setting.debuggingPort}`] : []),
    // the browser refuses root its sandbox; the second switch hides the bar that says so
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
  // on Windows the browser may start itself anew, as another process that doesn't have our pipe
  '--edge-skip-compat-layer-relaunch',
  '--do-not-de-elevate',
  // a till must not be asked to unlock a keyring for passwords that it never saves
  '--password-store=basic',
  '--use-mock-keychain',
  // two fingers or a mouse button must not leave the page or enlarge it
  '--overscroll-history-navigation=0',
  '--disable-pinch',
  '--lang=en-GB',
  '--accept-lang=en-GB',
  // the browser may know no other language than American English: date fields then follow their own
  '--enable-features=LangAttributeAwareFormControlUI',
  // a page taken out of the cache would have lost its way to the service process
  '--disable-features=Translate,BackForwardCache,MediaRouter,OptimizationHints,AutofillServerCommunication',
]

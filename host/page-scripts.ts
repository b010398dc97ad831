import type { WebWindowOptions, WindowOptions } from './desktop-host.ts'
import { type BridgeNames, runBridge } from './in-page/bridge-world.ts'
import { disableBrowserGestures } from './in-page/browser-gestures.ts'
import { disableBrowserKeys } from './in-page/browser-keys.ts'
import { removeEarlyTitle, showEarlyTitle } from './in-page/early-title.ts'
import { receiveExposedApi } from './in-page/exposed-api.ts'
import { offerFieldMenu } from './in-page/field-menu.ts'
import { refuseWindowOpen, stayOnPage } from './in-page/stay-on-page.ts'
import { shownAddresses } from './shown-addresses.ts'

export const BRIDGE_WORLD = 'bridge'
export const WIRE = { handover: 'kolven-handover', toHost: 'kolvenToHost', fromHost: 'kolvenFromHost' }
const WINDOW_OPEN_EVENT = 'kolven-window-open'

export interface PageScript {
  readonly source: string
  /** Absent for the page's main world. */
  readonly worldName?: string
}

type ScriptOptions = Pick<WindowOptions, 'title'> &
  Partial<
    Pick<WindowOptions, 'developerTools' | 'canReload' | 'bridgeScript'> & Pick<WebWindowOptions, 'pages'>
  >

/** What runs in every new document of the window, in this order, before the page's own scripts. */
export const pageScripts = (
  origin: string,
  { title, pages, developerTools = false, canReload = false, bridgeScript }: ScriptOptions,
): PageScript[] => [
  // first: the bridge script is slow enough for an untitled window to show
  besidePage(call(showEarlyTitle, title)),
  besidePage(call(disableBrowserKeys, developerTools, canReload)),
  besidePage(call(disableBrowserGestures)),
  besidePage(call(offerFieldMenu, WIRE.toHost)),
  besidePage(
    call(
      stayOnPage,
      origin,
      shownAddresses({ origin, pages }),
      pages?.[0] ?? null,
      WIRE.toHost,
      WINDOW_OPEN_EVENT,
    ),
  ),
  { source: call(refuseWindowOpen, WINDOW_OPEN_EVENT) },
  ...(bridgeScript === undefined ? [] : bridgeScripts({ origin, ...WIRE }, bridgeScript)),
  besidePage(call(removeEarlyTitle)),
]

const bridgeScripts = (names: BridgeNames, script: string): PageScript[] => [
  // the main world must be listening before `runBridge` dispatches the handover
  { source: call(receiveExposedApi, names.handover) },
  besidePage(`(${runBridge})(${JSON.stringify(names)}, hostWindow => {${script}\n})`),
]

const besidePage = (source: string): PageScript => ({ source, worldName: BRIDGE_WORLD })

const call = <Args extends unknown[]>(run: (...args: Args) => void, ...args: Args): string =>
  `(${run})(...${JSON.stringify(args)})`

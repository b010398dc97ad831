import type { WindowOptions } from './desktop-host.ts'
import { type BridgeNames, runBridge } from './in-page/bridge-world.ts'
import { disableBrowserGestures } from './in-page/browser-gestures.ts'
import { disableBrowserKeys } from './in-page/browser-keys.ts'
import { removeEarlyTitle, showEarlyTitle } from './in-page/early-title.ts'
import { receiveExposedApi } from './in-page/exposed-api.ts'
import { offerFieldMenu } from './in-page/field-menu.ts'
import { stayOnPage } from './in-page/stay-on-page.ts'

export const BRIDGE_WORLD = 'bridge'

interface PageScript {
  readonly source: string
  /** Absent for the page's main world. */
  readonly worldName?: string
}

/** What runs in every new document of the window, in this order, before the page's own scripts. */
export function pageScripts(names: BridgeNames, options: WindowOptions): PageScript[] {
  const besidePage = (source: string) => ({ source, worldName: BRIDGE_WORLD })
  return [
    // first: the bridge script is slow enough for an untitled window to show
    besidePage(call(showEarlyTitle, options.title)),
    besidePage(call(disableBrowserKeys, options.developerTools)),
    besidePage(call(disableBrowserGestures)),
    besidePage(call(offerFieldMenu, names.toHost)),
    besidePage(call(stayOnPage, names.origin, names.toHost)),
    // the main world must be listening before `runBridge` dispatches the handover
    { source: `window.open = () => null; ${call(receiveExposedApi, names.handover)}` },
    besidePage(`(${runBridge})(${JSON.stringify(names)}, hostWindow => {${options.bridgeScript}\n})`),
    besidePage(call(removeEarlyTitle)),
  ]
}

const call = <Args extends unknown[]>(run: (...args: Args) => void, ...args: Args): string =>
  `(${run})(...${JSON.stringify(args)})`

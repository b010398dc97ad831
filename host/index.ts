import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { showPage } from './browser-window.ts'
import type { DesktopHost } from './desktop-host.ts'
import { showError } from './error-dialog.ts'
import { hostFolders, isInstalled } from './folders.ts'
import { lockFolder } from './instance-lock.ts'
import { readMasterKey } from './keyring.ts'
import { createLifeCycle } from './life-cycle.ts'
import { createMainBrowser } from './main-browser.ts'
import { openAddress } from './open-address.ts'
import { revealFile } from './reveal-file.ts'
import { createSecureStorage } from './secure-storage.ts'
import { switchValue } from './switch-value.ts'
import type { System } from './system.ts'
import { thisSystem } from './this-system.ts'

export type * from './desktop-host.ts'

export interface DesktopHostOptions {
  /** The folder of the application's own files. */
  readonly application: string
  /** The command line, without the runtime and the script. */
  readonly arguments?: readonly string[]
  readonly system?: System
}

const predecessorMs = 10_000

/** The `DesktopHost` that shows the window in this machine's Chromium browser. */
export function createDesktopHost(options: DesktopHostOptions): DesktopHost {
  const { application, arguments: args = process.argv.slice(2), system = thisSystem } = options
  const installed = isInstalled(application)
  const folders = hostFolders(system, application, args)
  const { platform, environment } = system
  const hasDisplay = platform !== 'linux' || Boolean(environment.DISPLAY || environment.WAYLAND_DISPLAY)
  const whenAllClosed: (() => void)[] = []
  let lock: ReturnType<typeof lockFolder> | undefined

  const browser = createMainBrowser({
    system,
    userData: () => folders.userData,
    hasDisplay,
    debuggingPort: installed ? undefined : switchValue(args, '--remote-debugging-port'),
    onEnded: () => {
      for (const listener of whenAllClosed) listener()
    },
  })
  const lifeCycle = createLifeCycle(system, browser.close)

  return {
    installed,
    version: versionOf(application),
    locale: navigator.language,
    folders,
    useUserDataFolder(folder) {
      folders.userData = folder
    },
    requestSingleInstance() {
      lock ??= lockFolder(folders.userData, lifeCycle.isRelaunched ? predecessorMs : 0)
      return lock !== false
    },
    onAllWindowsClosed: listener => void whenAllClosed.push(listener),
    onQuit: lifeCycle.onQuit,
    quit: lifeCycle.quit,
    exit: system.exit,
    relaunch: lifeCycle.relaunch,
    // `openWindow` reports a failure
    prepareWindow: frame => void browser.start(frame).catch(() => undefined),
    openWindow: async window => showPage(await browser.start(window), window),
    showError: (title, text) => showError(system, title, text, hasDisplay),
    openInBrowser: async address => hasDisplay && openAddress(system, address),
    revealFile(path) {
      if (hasDisplay) void revealFile(system, path)
    },
    secureStorage: createSecureStorage(() => readMasterKey(system, folders.userData)),
  }
}

function versionOf(application: string): string {
  return JSON.parse(readFileSync(join(application, 'package.json'), 'utf8')).version
}

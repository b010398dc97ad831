import { dirname, join } from 'node:path'
import { contentsOf, missingFiles } from './application-files.ts'
import { showPage } from './browser-window.ts'
import type { DesktopHost } from './desktop-host.ts'
import { showError } from './dialogs/error-dialog.ts'
import { createDialogs } from './dialogs/index.ts'
import { hostFolders, isInstalled } from './folders.ts'
import { hasDisplay as findDisplay } from './has-display.ts'
import { lockFolder } from './instance-lock.ts'
import { createLifeCycle } from './life-cycle.ts'
import { keepMasterKeys } from './master-keys.ts'
import { openAddress } from './open-address.ts'
import { openFile } from './open-file.ts'
import { openPort } from './ports/open-port.ts'
import { createPrinting } from './printing/index.ts'
import { removeLeftJobs } from './printing/job-folder.ts'
import { revealFile } from './reveal-file.ts'
import { createSecureStorage } from './secure-storage.ts'
import { switchValue } from './switch-value.ts'
import type { System } from './system.ts'
import { trustSystemAuthorities } from './system-authorities.ts'
import { thisSystem } from './this-system.ts'
import { createUpdateClient } from './updates/update-client.ts'
import { showWebSite } from './web-window.ts'
import { createWindowSessions } from './window-sessions.ts'

export type * from './desktop-host.ts'

interface DesktopHostOptions {
  /** The folder of the application's own files. */
  readonly application: string
  /** The command line, without the runtime and the script. */
  readonly arguments?: readonly string[]
  readonly system?: System
}

/** Longer than a process takes to quit. */
const predecessorMs = 15_000

/** The `DesktopHost` that shows the window in this machine's Chromium browser. */
export function createDesktopHost(options: DesktopHostOptions): DesktopHost {
  const { application, arguments: args = process.argv.slice(2), system = thisSystem } = options
  const installed = isInstalled(application)
  const { version } = contentsOf(application)
  const folders = hostFolders(system, application, args)
  const hasDisplay = findDisplay(system)
  const whenAllClosed: (() => void)[] = []
  let lock: ReturnType<typeof lockFolder> | undefined

  const sessions = createWindowSessions({
    system,
    userData: () => folders.userData,
    debuggingPort: installed ? undefined : switchValue(args, '--remote-debugging-port'),
    onAllClosed: () => {
      for (const listener of whenAllClosed) listener()
    },
  })
  const ending = new AbortController()
  const printing = createPrinting(system, folders, ending.signal)
  const ownCommand = installed ? { program: launcherOf(system, application), args } : system.ownCommand
  const lifeCycle = createLifeCycle(system, ownCommand, async () => {
    await Promise.all([sessions.close(), printing.close()])
  })
  // the first listener: later ones wait for the dialogs and print jobs that this cancels
  lifeCycle.onQuit(() => ending.abort())

  return {
    installed,
    version,
    locale: navigator.language,
    folders,
    useUserDataFolder(folder) {
      folders.userData = folder
    },
    requestSingleInstance({ awaitEnd } = { awaitEnd: false }) {
      if (lock === undefined) {
        lock = lockFolder(folders.userData, awaitEnd || lifeCycle.isRelaunched ? predecessorMs : 0)
        if (lock) removeLeftJobs(folders.userData)
      }
      return lock !== false
    },
    onAllWindowsClosed: listener => void whenAllClosed.push(listener),
    onQuit: lifeCycle.onQuit,
    quit: lifeCycle.quit,
    exit: system.exit,
    relaunch: lifeCycle.relaunch,
    missingFiles: () => missingFiles(application),
    trustSystemAuthorities: () => trustSystemAuthorities(system),
    followUpdates: (feed, onNotice) => createUpdateClient(system, { application, version }, feed, onNotice),
    openPort: (port, receive) => openPort(system.platform, application, port, receive),
    prepareWindow: sessions.prepare,
    openWindow: async window => showPage(await sessions.openWindow(window), window),
    openWebWindow: async window => showWebSite(await sessions.openWindow(window, window.session), window),
    showError: (title, text) => showError(system, title, text, ending.signal),
    dialogs: createDialogs(system, folders, ending.signal),
    printing,
    openInBrowser: async address => hasDisplay && openAddress(system, address),
    openFile: async path => hasDisplay && openFile(system, path),
    revealFile(path) {
      if (hasDisplay) void revealFile(system, path)
    },
    secureStorage: createSecureStorage(keepMasterKeys(system, () => folders.userData)),
  }
}

/** The program of an installation that starts its newest version. It stands above the folder of all versions. */
const launcherOf = ({ platform }: Pick<System, 'platform'>, application: string): string =>
  join(dirname(dirname(application)), platform === 'win32' ? 'KOLVENPOS.exe' : 'KOLVENPOS')

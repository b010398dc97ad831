/**
 * What the application asks of the machine it runs on. Everything else of the application knows only
 * this interface; a new platform, or a test, is another object that keeps it.
 */
export interface DesktopHost {
  /** False when the application runs from its sources. */
  readonly installed: boolean
  readonly version: string
  readonly folders: HostFolders
  /** Moves the data of the application; only before anything was stored. */
  useUserDataFolder(folder: string): void

  /** False when another process already holds this data folder. */
  requestSingleInstance(): boolean
  onAllWindowsClosed(listener: () => void): void
  /** Runs before the process ends by `quit`, and is waited for. */
  onQuit(listener: () => void | Promise<void>): void
  quit(): void
  /** Ends the process at once, without the quit listeners. */
  exit(code: number): never
  /** Ends this process and starts it again with the same arguments. */
  relaunch(): Promise<never>

  /** Starts the window's machinery early, so that opening the window later costs less. */
  prepareWindow(): void
  openWindow(options: WindowOptions): Promise<HostWindow>
  showError(title: string, text: string): Promise<void>
  openInBrowser(address: string): void
  readonly secureStorage: SecureStorage
}

export interface HostFolders {
  /** The folder of the application's own files. */
  readonly application: string
  readonly resources: string
  /** The system's folder for the data of applications. */
  readonly applicationData: string
  readonly userData: string
  /** True when the data folder was named at the start, and so must not be moved. */
  readonly userDataIsGiven: boolean
  readonly documents: string
  readonly desktop: string
  readonly temporary: string
}

export interface WindowOptions {
  readonly title: string
  readonly width: number
  readonly height: number
  readonly minimumWidth: number
  readonly minimumHeight: number
  readonly background: string
  /** The address of the page. Only pages of its origin ever show in the window. */
  readonly address: string
  /** Answers what the page loads from its own origin; absent when a development server does. */
  readonly serve?: (path: string) => Promise<PageFile | undefined>
  /** Headers that every response to the page carries, in place of its own of that name. */
  readonly headers: Readonly<Record<string, string>>
  /** A script that runs beside the page, in a world of its own, before the page's scripts. */
  readonly bridgeScript: string
  readonly developerTools: boolean
  /** Answers a request of the page. What it throws reaches the page as the text of the failure. */
  readonly answer: (channel: string, payload: readonly unknown[]) => Promise<unknown>
  /** The page was led to an address outside its origin; the window has already refused to go there. */
  readonly onLeave?: (address: string) => void
}

export interface PageFile {
  readonly body: Uint8Array
  readonly type: string
}

export interface HostWindow {
  /** Settles when the page has finished loading for the first time. */
  readonly loaded: Promise<void>
  readonly closed: boolean
  onClosed(listener: () => void): void
  /** The process that draws the page went away. */
  onCrashed(listener: (reason: string, exitCode: number) => void): void
  /** Sends a message that the page did not ask for. */
  push(channel: string, payload: unknown): void
  /** Runs a script in the page and gives back its value as plain data. */
  evaluate(script: string): Promise<unknown>
  close(): Promise<void>
}

/** The keyring of the signed-in user of the machine. */
export interface SecureStorage {
  isAvailable(): boolean
  encrypt(text: string): Uint8Array
  decrypt(bytes: Uint8Array): string
}

/**
 * What the application asks of the machine it runs on. Everything else of the application knows only
 * this interface; a new platform, or a test, is another object that keeps it.
 */
export interface DesktopHost {
  /** False when the application runs from its sources. */
  readonly installed: boolean
  readonly version: string
  /** Language and region of the user, such as "ar-SA". */
  readonly locale: string
  readonly folders: HostFolders
  /** Moves the data of the application; only before anything was stored. */
  useUserDataFolder(folder: string): void

  /** False when another process already holds this data folder. */
  requestSingleInstance(): boolean
  onAllWindowsClosed(listener: () => void): void
  /** Runs before the process ends by `quit` or `relaunch`, and is waited for. */
  onQuit(listener: () => void | Promise<void>): void
  quit(): void
  /** Ends the process at once, without the quit listeners. */
  exit(code: number): never
  /** Ends this process as `quit` does, and starts it again with the same arguments. */
  relaunch(): Promise<never>

  /** Shows the window early, empty in its background colour, so that its page comes sooner later. */
  prepareWindow(frame: WindowFrame): void
  openWindow(options: WindowOptions): Promise<HostWindow>
  showError(title: string, text: string): Promise<void>
  /** Hands a web or mail address to the system; false when nothing on this machine took it. */
  openInBrowser(address: string): Promise<boolean>
  /** Shows a file in the system's file manager, where there is one. */
  revealFile(path: string): void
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

/** What the window looks like before its page is there. */
export interface WindowFrame {
  readonly title: string
  readonly width: number
  readonly height: number
  readonly background: string
}

export interface WindowOptions extends WindowFrame {
  readonly minimumWidth: number
  readonly minimumHeight: number
  /** The address of the page. Only pages of its origin ever show in the window. */
  readonly address: string
  /**
   * Answers what the page loads from its own origin; absent when a server does. The path stands as it does
   * in the address: percent-encoded, without the query.
   */
  readonly serve?: (path: string) => Promise<PageFile | undefined>
  /** Headers that every response to the page carries, in place of its own of that name. */
  readonly headers: Readonly<Record<string, string>>
  /**
   * A script that runs beside the page, in a world of its own, before the page's scripts. It finds the
   * `HostWindowFacility` under the name `hostWindow`.
   */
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

/** What the bridge script is given to join the page to the service process. */
export interface HostWindowFacility {
  /** Sends one request to the service process; fails with the text of its failure. */
  invoke(channel: string, ...payload: unknown[]): Promise<unknown>
  /** Hears what the service process pushes; gives back what ends the subscription. */
  subscribe(channel: string, listener: (payload: unknown) => void): () => void
  /**
   * Shows the page, under a global name, groups of operations and plain values. An operation that the page
   * calls with a function is a subscription, and answers at once with what ends it.
   */
  expose(name: string, groups: Readonly<Record<string, object>>): void
}

export interface HostWindow {
  /** Settles when the page has finished loading for the first time; never, when the window closes before. */
  readonly loaded: Promise<void>
  readonly closed: boolean
  onClosed(listener: () => void): void
  /** The process that draws the page went away, or the browser as a whole; then the window is closed too. */
  onCrashed(listener: (crashed: 'page' | 'browser', reason: string, exitCode: number) => void): void
  /** Sends a message that the page did not ask for. */
  push(channel: string, payload: unknown): void
  /** Runs a script in the page and gives back its value as plain data. */
  evaluate(script: string): Promise<unknown>
  close(): Promise<void>
}

/** The keyring of the signed-in user of the machine. */
export interface SecureStorage {
  /**
   * False when no keyring can be reached. Throws, as the other two do, when the master key is there and can't
   * be read: what it encrypted may well be good, and must be neither replaced nor dropped.
   */
  isAvailable(): boolean
  encrypt(text: string): Uint8Array
  decrypt(bytes: Uint8Array): string
}

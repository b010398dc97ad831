import type { Socket } from 'node:net'

/**
 * Everything the application needs from the machine. The rest of the code knows only this interface; a new
 * platform or a test supplies another implementation.
 */
export interface DesktopHost {
  /** False when the application runs from its sources. */
  readonly installed: boolean
  readonly version: string
  /** Language and region of the user, such as "ar-SA". */
  readonly locale: string
  readonly folders: HostFolders
  /** Files of an installed build that are gone, such as those that a virus scanner took. */
  missingFiles(): Promise<string[]>
  /** Changes the data folder; call it before anything is stored. */
  useUserDataFolder(folder: string): void

  /**
   * False when another process holds this data folder. `awaitEnd` first gives it the time to shut down, as a supervisor
   * may start the next process too early; meanwhile this one does nothing else.
   */
  requestSingleInstance(options?: { readonly awaitEnd: boolean }): boolean
  onAllWindowsClosed(listener: () => void): void
  /** Runs before the process ends by `quit` or `relaunch`, and is waited for. */
  onQuit(listener: () => void | Promise<void>): void
  quit(): void
  /** Ends the process at once, without the quit listeners. */
  exit(code: number): never
  /** Ends this process as `quit` does, and starts it again with the same arguments; then the newest version runs. */
  relaunch(): Promise<never>
  /**
   * Has this process trust every authority that the system trusts: a virus scanner or a company's proxy that opens HTTPS
   * has one of its own. It holds for connections that are made afterwards.
   */
  trustSystemAuthorities(): Promise<void>
  /** For an installed build alone. `onNotice` is told what is found and downloaded on the way. */
  followUpdates(feed: UpdateFeed, onNotice: (notice: UpdateNotice) => void): UpdateClient
  /** Opens a port to other machines, which a firewall needs to allow only once. Each connection goes to `receive`. */
  openPort(port: number, receive: (connection: Socket) => void): Promise<OpenPort>

  /** Opens the window early, blank in its background colour, so that `openWindow` is faster. */
  prepareWindow(frame: WindowFrame): void
  /** Every call opens a window of its own. */
  openWindow(options: WindowOptions): Promise<HostWindow>
  /** Opens a window for a web site, blank until its `load`. Its pages get no bridge. */
  openWebWindow(options: WebWindowOptions): Promise<WebWindow>
  showError(title: string, text: string): Promise<void>
  readonly dialogs: HostDialogs
  readonly printing: HostPrinting
  /** Opens an http, https or mailto URL with the system's handler; false when none took it. */
  openInBrowser(address: string): Promise<boolean>
  /** Opens a PDF file or a picture in the system's viewer; false when none took it. */
  openFile(path: string): Promise<boolean>
  /** Shows a file in the system's file manager, where there is one. */
  revealFile(path: string): void
  readonly secureStorage: RenewableStorage
}

export interface UpdateFeed {
  /** The folder on a web server that holds "latest.yml" and the builds. */
  readonly address: string
  /** The Ed25519 key that their signature must fit, as the base64 text of its DER form. */
  readonly publicKey: string
}

export type UpdateNotice =
  | { readonly kind: 'checking' | 'none' }
  | { readonly kind: 'found' | 'downloaded'; readonly version: string }
  /** Whole numbers up to 100. */
  | { readonly kind: 'progress'; readonly percent: number }
  | { readonly kind: 'failed'; readonly reason: unknown }

export interface UpdateClient {
  /**
   * Looks for a newer version, and downloads it after it has resolved. Whichever way the application ends then, its next
   * start runs that version. Rejects when the feed can't be read or isn't signed by its key.
   */
  check(): Promise<void>
}

export interface OpenPort {
  readonly port: number
  /** Resolves when no more connections come, also when the system has ended it. */
  readonly closed: Promise<void>
  close(): void
}

export interface HostFolders {
  /** The folder of the application's own files. */
  readonly application: string
  readonly resources: string
  /** The system's per-user data folder, such as %APPDATA%. */
  readonly applicationData: string
  readonly userData: string
  /** True when `--user-data-dir` was given, so the data folder must not be changed. */
  readonly userDataIsGiven: boolean
  /** These two are asked of the system, which takes a moment the first time. */
  readonly documents: () => Promise<string>
  readonly desktop: () => Promise<string>
  readonly temporary: string
}

/** What the window looks like before its page is there. */
export interface WindowFrame {
  readonly title: string
  readonly width: number
  readonly height: number
  readonly background: string
}

export interface AnyWindowOptions extends WindowFrame {
  readonly minimumWidth?: number
  readonly minimumHeight?: number
  /** Called after the window has blocked a navigation to another origin. A redirect is blocked silently. */
  readonly onLeave?: (address: string) => void
  /** Called after the window has refused its page a new window. */
  readonly onNewWindow?: (address: string) => void
}

export interface WindowOptions extends AnyWindowOptions {
  /** The address of the page. Only pages of its origin ever show in the window. */
  readonly address: string
  /**
   * Serves the page's same-origin requests; absent when a server does. `path` is percent-encoded and has no
   * query.
   */
  readonly serve?: (path: string) => Promise<PageFile | undefined>
  /** Added to every response to the page, overriding headers of the same name. */
  readonly headers: Readonly<Record<string, string>>
  /**
   * A script that runs in an isolated world before the page's scripts. It gets the `HostWindowFacility` as
   * `hostWindow`.
   */
  readonly bridgeScript: string
  readonly developerTools: boolean
  /** Leaves the browser's keys for a reload to the browser. */
  readonly canReload?: boolean
  /** Handles a request from the page. Of a thrown error, only the message reaches the page. */
  readonly answer: (channel: string, payload: readonly unknown[]) => Promise<unknown>
  /**
   * The channels whose answers can be megabytes long. They travel in pieces, between which the host and the page go
   * on working; the bridge script sees only their stream, and must hand it on as it is. In place of a list, they may
   * hold any object with its `length` and `slice`.
   */
  readonly answeredInPieces?: readonly string[]
}

export interface WebWindowOptions extends AnyWindowOptions {
  /** Only pages of this origin ever show in the window. Their frames and resources may come from anywhere. */
  readonly origin: string
  /**
   * The paths of the only pages that show, each with what lies below it. A page that would draw another one in its place
   * gives way to the first of them. When absent, every page of the origin shows.
   */
  readonly pages?: readonly [string, ...string[]]
  /**
   * Windows of one name share their cookies and storage, which outlive the process. Without a name, they are
   * the application's own.
   */
  readonly session?: string
  /**
   * Granted to the origin without asking. All others are refused in the whole session, also those granted for
   * an earlier window. A frame of another origin gets no media, but shares its page's notifications. When
   * absent, the browser asks the user.
   */
  readonly permissions?: readonly WebPermission[]
}

/** "media" is the microphone and the camera. */
export type WebPermission = 'media' | 'notifications'

export interface PageFile {
  readonly body: Uint8Array
  readonly type: string
}

/** What the bridge script is given to join the page to the service process. */
export interface HostWindowFacility {
  /** Sends one request to the service process; rejects with the error's message. */
  invoke(channel: string, ...payload: unknown[]): Promise<unknown>
  /** Listens to pushes from the service process; returns the unsubscribe function. */
  subscribe(channel: string, listener: (payload: unknown) => void): () => void
  /**
   * Exposes groups of operations and plain values to the page under a global name. An operation called with a
   * function is a subscription, and synchronously returns its unsubscribe function.
   */
  expose(name: string, groups: Readonly<Record<string, object>>): void
}

export interface AnyWindow {
  readonly closed: boolean
  onClosed(listener: () => void): void
  close(): Promise<void>
}

export interface WebWindow extends AnyWindow {
  /** Resolves when a page of the origin has loaded, or the window was closed; rejects when it can't be loaded. */
  load(address: string): Promise<void>
  /** Runs a script in the page and returns its value as plain data. Rejects unless the page is of the origin. */
  evaluate(script: string): Promise<unknown>
  /** Brings the window to the front, also when it is minimised. */
  focus(): void
}

export interface HostWindow extends AnyWindow {
  /**
   * Resolves after the page's first load; stays pending if the window closes first. Rejects with a `BrowserUnreachable` if
   * a policy blocks the page's address.
   */
  readonly loaded: Promise<void>
  /** The page's renderer process crashed, or the whole browser, which also closes the window. */
  onCrashed(listener: (crashed: 'page' | 'browser', reason: string, exitCode: number) => void): void
  /** Sends an event to the page's subscribers. */
  push(channel: string, payload: unknown): void
  /** Runs a script in the page and returns its value as plain data. */
  evaluate(script: string): Promise<unknown>
}

/** The keyring of the signed-in user of the machine. */
export interface SecureStorage {
  /**
   * False when no keyring is reachable. Like `encrypt` and `decrypt`, throws a `MasterKeyUnreadable` when the key exists
   * but can't be read: callers must then keep their encrypted data, which may still be valid.
   */
  isAvailable(): boolean
  encrypt(text: string): Uint8Array
  decrypt(bytes: Uint8Array): string
  /** Undefined while the key opens, and where none was made. */
  keyTrouble(): KeyTrouble | undefined
}

/** The host's own secure storage. Its master key can be replaced when the system doesn't open it any more. */
export interface RenewableStorage extends SecureStorage {
  /**
   * Makes a new master key. The old one stays, and what it encrypted can be decrypted again once it opens. Returns false
   * if the system keeps no new one; throws unless the trouble is lasting.
   */
  renewKey(): boolean
}

export interface KeyTrouble {
  /** In the system's own words. */
  readonly reason: string
  /** An earlier start has failed at the same key. */
  readonly isLasting: boolean
}

const OBSTACLES = {
  forbidden: 'A policy forbids remote debugging of the browser.',
  silent: 'The browser stayed silent.',
  occupied: 'The browser showed something else in place of the window.',
  blocked: "A policy blocks the window's own page.",
}

/** The browser has started and takes no commands, so its window would stay blank. */
export class BrowserUnreachable extends Error {
  override readonly name = 'BrowserUnreachable'
  readonly obstacle: keyof typeof OBSTACLES

  constructor(obstacle: keyof typeof OBSTACLES) {
    super(OBSTACLES[obstacle])
    this.obstacle = obstacle
  }
}

/** The master key was made earlier, and the system no longer gives it to this user. */
export class MasterKeyUnreadable extends Error {
  override readonly name = 'MasterKeyUnreadable'

  constructor(file: string, reason: string) {
    super(`The master key in ${file} cannot be read, and was left as it is. ${reason}`)
  }
}

/** Why nothing was printed, or no dialog shown. The application has the words for each. */
export type HostFailureReason =
  | {
      readonly code:
        | 'noBrowser'
        | 'notLaidOut'
        | 'layoutTooSlow'
        | 'noPrintService'
        | 'noPrinters'
        | 'noPrintAnswer'
        | 'printCancelled'
        | 'noDialogProgram'
        | 'noDisplay'
        | 'dialogFailed'
    }
  | { readonly code: 'printerUnreachable' | 'printerMissing'; readonly printer: string }
  /** In the system's own words. */
  | { readonly code: 'printRefused'; readonly words: string }

/** The machine lacks a printer or a dialog, or refused the job. What only a log should hold is the `cause`. */
export class HostFailure extends Error {
  override readonly name = 'HostFailure'
  readonly reason: HostFailureReason

  constructor(reason: HostFailureReason, cause?: unknown) {
    super(Object.values(reason).join(': '), { cause })
    this.reason = reason
  }
}

/**
 * Hidden windows. Their page runs no script and fetches nothing: it has its inline styles, `data:` images and
 * the application's typeface, "IBM Plex Sans Arabic". Backgrounds are always printed.
 */
export interface HostPrinting {
  /** Empty on a machine without printers. */
  listPrinters(): Promise<SystemPrinter[]>
  /**
   * Resolves when the system has taken the job. Rejects with a `HostFailure`, also for a cancelled dialog. For a printer
   * that makes PDF files, the user chooses the file, and `saveFile` writes it.
   */
  print(page: PaperSource, job: PrintJob, saveFile: SaveFile): Promise<void>
  /** The PDF in pieces, so that a long one is never in memory as a whole. */
  renderPdf(page: PaperSource, layout: PdfLayout): AsyncIterable<Uint8Array>
  /**
   * Makes a folder for the file of a long page, which only its owner can read. Remove it afterwards; what a killed
   * process leaves goes at the next start.
   */
  makeJobFolder(): Promise<string>
}

export type SaveFile = (path: string, content: AsyncIterable<Uint8Array>) => Promise<void>

/** A whole HTML page, as a text or as a UTF-8 file. */
export type PaperSource = { readonly html: string } | { readonly file: string }

export interface SystemPrinter {
  readonly name: string
  readonly displayName: string
}

export interface PrintJob {
  /** Printed silently there; without a name, the user chooses in the system's print dialog. */
  readonly printerName?: string
  readonly copies: number
  /** A roll is cut where the content ends. */
  readonly paper: 'a4' | { readonly rollWidthMm: number }
}

export interface PdfLayout {
  /** "a4" lays every page out on A4; "css" takes the sizes of the page's `@page` rules, and A4 without one. */
  readonly pageSize: 'a4' | 'css'
  readonly landscape?: boolean
  /** HTML under every page. Elements of the classes "pageNumber" and "totalPages" are filled in. */
  readonly footer?: string
}

/**
 * The system's dialogs. Each rejects with a `HostFailure` where the machine can't show it. One that is open
 * when the application quits is cancelled.
 */
export interface HostDialogs {
  /**
   * The chosen path, which ends in the filter's extension, or null when the user cancelled. Replacing a file
   * has been confirmed.
   */
  saveFile(request: SaveFileRequest): Promise<string | null>
  /** The chosen folder, which the user may have just created, or null when they cancelled. */
  chooseFolder(request: FolderRequest): Promise<string | null>
  /** The index of the pressed button. */
  ask(question: Question): Promise<number>
}

export interface SaveFileRequest {
  readonly title?: string
  /** A whole path, or a file name alone. */
  readonly proposed: string
  /** Such as `{ name: 'PDF', extension: 'pdf' }`. */
  readonly filter?: { readonly name: string; readonly extension: string }
}

export interface FolderRequest {
  readonly title: string
  /** The folder in which the dialog opens. */
  readonly proposed?: string
}

export interface Question {
  readonly title: string
  readonly message: string
  readonly detail?: string
  readonly buttons: readonly [string, string]
  /** The button that is preselected, and that closing the dialog stands for. */
  readonly cancelButton: 0 | 1
}

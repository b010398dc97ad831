import type { UpdateState } from '#contract/runtime.ts'
import type { UpdateClient, UpdateNotice } from '#host/desktop-host.ts'
import { type BackgroundJobs, isoNow, reasonOf, recordDiagnostic } from '#main/runtime/index.ts'
import { isNewerVersion } from './versions.ts'

const FIRST_CHECK_MS = 20_000
const EVERY_MS = 6 * 3_600_000

export const NO_UPDATE: UpdateState = { status: 'idle', version: null, percent: null, checkedAt: null }

export interface UpdaterOptions {
  readonly currentVersion: string
  /** Starts the application again, in the version that was downloaded. */
  readonly restart: () => void
  /** The newest version that the feed names, for when it can't be installed. */
  readonly publishedVersion: () => Promise<string | null>
}

/** Has newer versions looked for and downloaded, and knows how far that is. */
export class UpdateController {
  readonly #client: UpdateClient
  readonly #options: UpdaterOptions
  #state = NO_UPDATE

  /** `follow` makes the client, which tells the controller what happens. */
  constructor(follow: (tell: (notice: UpdateNotice) => void) => UpdateClient, options: UpdaterOptions) {
    this.#options = options
    this.#client = follow(notice => this.#take(notice))
  }

  getState(): UpdateState {
    return { ...this.#state }
  }

  start(jobs: BackgroundJobs): void {
    // not awaited: who quits waits for the jobs, and a feed may be silent for minutes
    const run = () => void this.checkNow()
    jobs.add({ scope: 'update', firstAfterMs: FIRST_CHECK_MS, run })
    jobs.add({ scope: 'update', everyMs: EVERY_MS, run })
  }

  async checkNow(): Promise<void> {
    if (['downloading', 'ready'].includes(this.#state.status)) return
    try {
      await this.#client.check()
    } catch (failure) {
      await this.#fail('auto-update check failed', failure)
    }
  }

  /** Says whether the downloaded version is being started. */
  installNow(): boolean {
    if (this.#state.status !== 'ready') return false
    this.#options.restart()
    return true
  }

  #take(notice: UpdateNotice): void {
    if (notice.kind === 'failed') void this.#fail('auto-update error', notice.reason)
    else this.#change(changeAfter(notice))
  }

  async #fail(what: string, failure: unknown): Promise<void> {
    recordDiagnostic('warn', 'update', `${what}: ${reasonOf(failure)}`)
    if (this.#state.status === 'ready') return
    this.#change({ status: 'error', percent: null })
    await this.#offerDownload()
  }

  /** The screens then offer the newest version for installing by hand. */
  async #offerDownload(): Promise<void> {
    if (this.#state.version) return
    const { currentVersion, publishedVersion } = this.#options
    const version = await publishedVersion().catch(() => null)
    if (this.#state.status === 'error' && isNewerVersion(version, currentVersion)) this.#change({ version })
  }

  #change(changed: Partial<UpdateState>): void {
    this.#state = { ...this.#state, ...changed, checkedAt: isoNow() }
  }
}

function changeAfter(notice: Exclude<UpdateNotice, { kind: 'failed' }>): Partial<UpdateState> {
  switch (notice.kind) {
    case 'checking':
      return { status: 'checking' }
    case 'none':
      return { status: 'idle', version: null, percent: null }
    case 'found':
      return { status: 'downloading', version: notice.version, percent: 0 }
    case 'progress':
      return { status: 'downloading', percent: notice.percent }
    case 'downloaded':
      return { status: 'ready', version: notice.version, percent: 100 }
  }
}

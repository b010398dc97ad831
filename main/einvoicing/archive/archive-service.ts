import { refusal } from '#contract/domain-error.ts'
import { printingMessages } from '#contract/messages/printing-messages.ts'
import type { ZatcaArchive, ZatcaArchiveExport, ZatcaArchiveRange } from '#contract/zatca-monitor.ts'
import type { HostDialogs } from '#host/desktop-host.ts'
import { refusingHostFailures } from '#main/documents/index.ts'
import { type BackgroundJobs, type Db, type Job, recordDiagnostic } from '#main/runtime/index.ts'
import { exportZatcaArchive } from './export-archive.ts'

export interface ArchiveOptions {
  readonly jobs: BackgroundJobs
  /** A hosted shop has none. */
  readonly dialogs?: Pick<HostDialogs, 'chooseFolder'>
  /** Where the folder dialog opens. */
  readonly findDocumentsFolder?: () => Promise<string>
  /** With this folder, archives are written there without a dialog. */
  readonly exportTestFolder?: string
}

interface Order {
  readonly parentFolder: string
  readonly range: ZatcaArchiveRange
  /** There once the job has taken the order. */
  archive?: Promise<ZatcaArchive>
}

/**
 * Asks for a folder and exports into it. A job does the writing, so that the quit stops it and waits for it, and
 * two exports of one minute, which share their folder, don't write at once.
 */
export class ArchiveService {
  readonly #options: ArchiveOptions
  readonly #orders = new Set<Order>()
  readonly #job: Job

  constructor(db: Db, options: ArchiveOptions) {
    this.#options = options
    this.#job = options.jobs.add({
      scope: 'zatca:export-archive',
      run: async signal => {
        for (const order of this.#orders) {
          this.#orders.delete(order)
          order.archive = exportZatcaArchive(db, order.parentFolder, order.range, signal)
          // a failure goes to whoever asked
          await Promise.allSettled([order.archive])
        }
      },
    })
  }

  async export(range: ZatcaArchiveRange): Promise<ZatcaArchiveExport> {
    const parentFolder = this.#options.exportTestFolder ?? (await this.#chooseFolder())
    if (!parentFolder) return { saved: false }
    const order: Order = { parentFolder, range }
    this.#orders.add(order)
    await this.#job.runNow()
    this.#orders.delete(order)
    if (!order.archive) throw refusal(printingMessages.archiveStopped)
    const archive = await order.archive
    recordDiagnostic('info', 'zatca', `archive exported: ${archive.invoices} invoices -> ${archive.folder}`)
    return { saved: true, ...archive }
  }

  async #chooseFolder(): Promise<string | null> {
    const { dialogs, findDocumentsFolder } = this.#options
    if (!dialogs) throw refusal(printingMessages.desktopOnly)
    const proposed = await findDocumentsFolder?.()
    return refusingHostFailures(() => dialogs.chooseFolder({ title: 'Archive folder', proposed }))
  }
}

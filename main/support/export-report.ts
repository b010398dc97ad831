import { stat } from 'node:fs/promises'
import { release } from 'node:os'
import { join } from 'node:path'
import { SUPPORT_EMAIL } from '#common/deployment.ts'
import type { SupportExport } from '#contract/runtime.ts'
import type { DesktopHost } from '#host/desktop-host.ts'
import { getDiagnostics, isoNow, recordDiagnostic, replaceFile } from '#main/runtime/index.ts'
import { getBackupSummary } from './backup-summary.ts'
import { readLogTail } from './log-tail.ts'
import { mailDraftAddress } from './mail-draft.ts'
import { safeFolder } from './safe-folder.ts'
import { buildSupportReport } from './support-report.ts'
import { updateStatusText } from './updates.ts'

export interface SupportSources {
  readonly host: DesktopHost
  readonly logFile: string
  /** The database that the shop works on; null while none is open. */
  readonly databasePath: string | null
}

/** Saves a report, shows it to the user and opens a message to send it with. Nothing is sent by itself. */
export async function exportReport(sources: SupportSources): Promise<SupportExport> {
  const { host } = sources
  const generatedAt = isoNow()
  const fileName = `KOLVENPOS-support-${stampOf(generatedAt)}.txt`
  const filePath = join(safeFolder(host.folders), fileName)
  replaceFile(filePath, await writeReport(sources, generatedAt))
  host.revealFile(filePath)
  const mailOpened =
    SUPPORT_EMAIL !== '' &&
    (await host.openInBrowser(mailDraftAddress(SUPPORT_EMAIL, host.version, fileName)))
  recordDiagnostic('info', 'support', `Support report saved (${fileName})`)
  return { filePath, email: SUPPORT_EMAIL, mailOpened }
}

/** 2025-01-31T14:23:05.123Z becomes 20250131-142305. */
const stampOf = (time: string): string => time.slice(0, 19).replaceAll(/[-:]/g, '').replace('T', '-')

async function writeReport(sources: SupportSources, generatedAt: string): Promise<string> {
  const { host, logFile, databasePath } = sources
  const backups = getBackupSummary(databasePath)
  return buildSupportReport({
    appVersion: host.version,
    isPackaged: host.installed,
    platform: process.platform,
    osRelease: release(),
    arch: process.arch,
    locale: host.locale,
    generatedAt,
    updateStatus: updateStatusText(),
    databaseState: databasePath === null ? 'unknown' : 'present',
    databaseSizeBytes: databasePath === null ? null : await sizeOf(databasePath),
    backupCount: backups?.count ?? null,
    lastBackupAt: backups?.lastAt ?? null,
    diagnostics: getDiagnostics(),
    logTail: await readLogTail(logFile),
  })
}

const sizeOf = (path: string): Promise<number | null> =>
  stat(path).then(
    ({ size }) => size,
    () => null,
  )

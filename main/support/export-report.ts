import { readFile, stat } from 'node:fs/promises'
import { release } from 'node:os'
import { SUPPORT_EMAIL } from '#common/deployment.ts'
import type { SupportExport } from '#contract/runtime.ts'
import type { DesktopHost } from '#host/desktop-host.ts'
import { readBackupIndex, resolveBackupsDirectory } from '#main/backup/index.ts'
import { fileStamp, getDiagnostics, isoNow, recordDiagnostic } from '#main/runtime/index.ts'
import { saveForUser } from './save-for-user.ts'
import { buildSupportReport } from './support-report.ts'

const LOG_TAIL_BYTES = 200 * 1024

export interface SupportSources {
  readonly host: DesktopHost
  readonly logFile: string
  /** The database that the shop works on. */
  readonly databasePath: string
  /** How far the automatic update is, in a few words. */
  readonly updateStatus: () => string
}

/** Saves a report, shows it to the user and opens a message to send it with. Nothing is sent by itself. */
export async function exportReport(sources: SupportSources): Promise<SupportExport> {
  const { host } = sources
  const generatedAt = isoNow()
  const fileName = `KOLVENPOS-support-${fileStamp(generatedAt)}.txt`
  const filePath = await saveForUser(host.folders, fileName, await writeReport(sources, generatedAt))
  host.revealFile(filePath)
  const mailOpened =
    SUPPORT_EMAIL !== '' &&
    (await host.openInBrowser(mailDraftAddress(SUPPORT_EMAIL, host.version, fileName)))
  recordDiagnostic('info', 'support', `Support report saved (${fileName})`)
  return { filePath, email: SUPPORT_EMAIL, mailOpened }
}

async function writeReport(sources: SupportSources, generatedAt: string): Promise<string> {
  const { host, logFile, databasePath, updateStatus } = sources
  const backups = readBackups(databasePath)
  return buildSupportReport({
    appVersion: host.version,
    isPackaged: host.installed,
    platform: process.platform,
    osRelease: release(),
    arch: process.arch,
    locale: host.locale,
    generatedAt,
    updateStatus: updateStatus(),
    databaseSizeBytes: await sizeOf(databasePath),
    backupCount: backups?.length ?? null,
    lastBackupAt: backups?.[0]?.createdAt ?? null,
    diagnostics: getDiagnostics(),
    logTail: await readLogTail(logFile),
  })
}

const sizeOf = (path: string): Promise<number | null> =>
  stat(path).then(
    ({ size }) => size,
    () => null,
  )

const readLogTail = (logFile: string): Promise<string> =>
  readFile(logFile).then(
    log => log.subarray(-LOG_TAIL_BYTES).toString(),
    () => '(log file not available)',
  )

/** Null if the backups can't be read: the report must work when something is broken. */
function readBackups(databasePath: string) {
  try {
    return readBackupIndex(resolveBackupsDirectory(databasePath))
  } catch {
    return null
  }
}

/** The address that opens a new message to the support in the user's mail program. */
function mailDraftAddress(recipient: string, appVersion: string, reportName: string): string {
  const body = [
    'Hello,',
    '',
    'I need help with KOLVENPOS.',
    'Please describe the problem here:',
    '',
    '',
    `(Attach the file: ${reportName} - the folder with the file has just been opened.)`,
  ]
  const subject = encodeURIComponent(`KOLVENPOS support - v${appVersion}`)
  return `mailto:${recipient}?subject=${subject}&body=${encodeURIComponent(body.join('\r\n'))}`
}

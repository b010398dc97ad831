import { chmod, lstat, mkdir, readFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { eq } from 'drizzle-orm'
import type { AttachmentInput, EntryIdInput } from '#contract/accounting-entries.ts'
import { notFound, refusal } from '#contract/domain-error.ts'
import { accountingMessages } from '#contract/messages/accounting-messages.ts'
import { fileRefusal, writeWholeFile } from '#main/documents/index.ts'
import type { Db, Reader } from '#main/runtime/index.ts'
import { journalAttachments, journalEntries } from '../tables.ts'
import { withoutPathCharacters } from './check-attachment.ts'

/** What the machine offers. A hosted shop has no viewer. */
export interface ViewerOptions {
  /** Opens a file in the system's viewer; false when none took it. */
  readonly openFile?: (path: string) => Promise<boolean>
  readonly temporaryFolder?: string
}

const EXTENSIONS: Readonly<Record<AttachmentInput['mimeType'], string>> = {
  'application/pdf': '.pdf',
  'image/png': '.png',
  'image/jpeg': '.jpg',
  'image/webp': '.webp',
}

/** Writes a copy of the entry's invoice for the system's viewer, and opens it there. */
export async function openAttachment(
  db: Db,
  { openFile, temporaryFolder = tmpdir() }: ViewerOptions,
  { entryId }: EntryIdInput,
): Promise<{ opened: boolean }> {
  if (!openFile) throw refusal(accountingMessages.invoiceOpensOnDesktop)
  const [[invoice]] = await db.readApart(selectInvoice(db, entryId))
  if (!invoice) throw notFound(accountingMessages.noInvoiceAttached)
  const { number, fileName, mimeType, data } = invoice
  const folder = join(temporaryFolder, 'KOLVENPOS-invoices')
  await makePrivate(folder)

  const name = withoutPathCharacters(fileName.replace(/\.[a-z0-9]{1,5}$/i, '')).slice(0, 80)
  const path = join(folder, `JE-${number}-${name}${EXTENSIONS[mimeType]}`)
  const bytes = Buffer.from(data, 'base64')
  // on Windows, a copy that a viewer still shows can't be replaced
  if (!(await hasContent(path, bytes))) await writeWholeFile(path, bytes, 0o600)
  return { opened: await openFile(path) }
}

/** Everybody on the machine knows the folder's name, so somebody else may have put a folder or a link there first. */
async function makePrivate(folder: string): Promise<void> {
  const refuse = (failure: unknown): never => {
    throw fileRefusal(folder, failure)
  }
  await mkdir(folder, { recursive: true, mode: 0o700 }).catch(refuse)
  const found = await lstat(folder).catch(refuse)
  const userId = process.getuid?.() ?? found.uid
  if (!found.isDirectory() || found.uid !== userId) throw refusal(accountingMessages.invoiceFolderUnsafe)
  await chmod(folder, 0o700).catch(refuse)
}

/** False also for a file that isn't there or can't be read: writing it then succeeds or says why not. */
const hasContent = (path: string, bytes: Buffer): Promise<boolean> =>
  readFile(path).then(
    found => found.equals(bytes),
    () => false,
  )

function selectInvoice(db: Reader, entryId: string) {
  const { fileName, mimeType, data } = journalAttachments
  return db
    .select({ number: journalEntries.number, fileName, mimeType, data })
    .from(journalAttachments)
    .innerJoin(journalEntries, eq(journalEntries.id, journalAttachments.entryId))
    .where(eq(journalAttachments.entryId, entryId))
}

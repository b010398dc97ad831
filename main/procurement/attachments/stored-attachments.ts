import type { AuthenticatedUser } from '#contract/access.ts'
import { notFound } from '#contract/domain-error.ts'
import { procurementMessages } from '#contract/messages/procurement-messages.ts'
import type { ProcurementAttachmentInput } from '#contract/procurement-attachments.ts'
import { findRow, insertRow, type Reader, requirePermission, type Tx } from '#main/runtime/index.ts'
import { procurementAttachments } from '../tables.ts'
import type { AttachmentRecord } from './attachment-records.ts'

const { id, fileName, mimeType, sizeBytes, sha256 } = procurementAttachments

/** The columns of an attachment's summary: all but the file itself. */
export const attachmentSelect = { id, fileName, mimeType, sizeBytes, sha256 }

export function storeAttachments(
  tx: Tx,
  owner: { readonly supplierId: string } | { readonly purchaseId: string },
  records: readonly AttachmentRecord[],
): void {
  for (const record of records) insertRow(tx, procurementAttachments, { ...owner, ...record })
}

/** The permission is checked here and not in the handler's row, because it depends on who owns the file. */
export function readAttachment(
  db: Reader,
  attachmentId: string,
  actor: AuthenticatedUser,
): ProcurementAttachmentInput {
  const file = findRow(db, procurementAttachments, attachmentId)
  if (!file) throw notFound(procurementMessages.attachmentMissing)
  requirePermission(actor, file.supplierId ? 'suppliers.read' : 'purchases.read')
  return { fileName: file.fileName, mimeType: file.mimeType, dataBase64: file.dataBase64 }
}

/*
 * Exports the e-invoicing records of a range as a folder of documents, CSV tables and a manifest.
 * The tables are async generators that the folder pulls from, so one page of lines is built at a
 * time. Producing the index also writes each invoice's documents, because a row can name its files
 * only once they exist. The generators share one set of counters, which is complete only after the
 * three tables have been consumed, so the manifest has to come last.
 */
import { join } from 'node:path'
import { refusal } from '#contract/domain-error.ts'
import { printingMessages } from '#contract/messages/printing-messages.ts'
import type { ZatcaArchive, ZatcaArchiveRange } from '#contract/zatca-monitor.ts'
import { companyProfiles } from '#main/documents/tables.ts'
import { attempt, type Db, findRow, isoNow, type Reader } from '#main/runtime/index.ts'
import { ONLY_ROW } from '#main/settings/tables.ts'
import { UNSIGNED } from '../issuance/invoice-records.ts'
import { ArchiveFolder } from './archive-folder.ts'
import { type ArchivedRecord, ArchivedRows } from './archived-rows.ts'
import { AUDIT_COLUMNS, INDEX_COLUMNS, type IndexRow, RESPONSE_COLUMNS } from './columns.ts'
import { type CsvColumns, csvHeader, csvRow } from './csv.ts'
import { baseName, folderName } from './names.ts'

const RETENTION =
  'Keep at least 6 years from the end of the tax period (ZATCA Guideline for Tax Invoicing and Records under VAT Provisions, 8.3.3); 15 years for real estate.'

/**
 * Writes what the shop keeps for the tax authority into a new folder: every document as it was sent and as it came
 * back, three tables, and a manifest with the digest of each file. The signal stops it between two pages.
 */
export async function exportZatcaArchive(
  database: Db,
  parentFolder: string,
  range: ZatcaArchiveRange,
  signal: AbortSignal,
): Promise<ZatcaArchive> {
  // Taken once, so that the folder's name and the manifest carry the same moment.
  const generatedAt = isoNow()
  // Declared before the folder and so released after it, since disposal runs in reverse order;
  // both are also released when the export throws.
  using db = database.openBulkReader()
  const rows = new ArchivedRows(db, range)
  const counts = { invoices: 0, signed: 0, cleared: 0, failed: 0, responses: 0, auditRows: 0 }
  await using folder = await ArchiveFolder.create(join(parentFolder, folderName(range, generatedAt)))

  async function* index() {
    yield csvHeader(INDEX_COLUMNS)
    for await (const page of rows.recordNumbers()) {
      // Checked before the page's documents are written, so a stop takes effect at the next page
      // and not in the middle of one.
      stopWhenAborted(signal)
      let lines = ''
      for (const seq of page) {
        const row = await writeDocuments(folder, rows.record(seq))
        counts.invoices++
        // Each row is either signed or failed, so the two add up to the number of invoices.
        // Cleared ones are counted among the signed ones as well.
        counts[row.signedFile ? 'signed' : 'failed']++
        if (row.clearedFile) counts.cleared++
        lines += csvRow(INDEX_COLUMNS, row)
      }
      yield lines
    }
  }

  async function* table<Row>(
    columns: CsvColumns<Row>,
    pages: AsyncIterable<Row[]>,
    count: keyof typeof counts,
  ) {
    yield csvHeader(columns)
    for await (const page of pages) {
      stopWhenAborted(signal)
      counts[count] += page.length
      // The whole page goes out as one piece. Each line already ends in a line break, hence the
      // empty separator.
      yield page.map(row => csvRow(columns, row)).join('')
    }
  }

  await folder.writeInPieces('index.csv', index())
  await folder.writeInPieces('responses.csv', table(RESPONSE_COLUMNS, rows.responses(), 'responses'))
  await folder.writeInPieces('audit.csv', table(AUDIT_COLUMNS, rows.journal(), 'auditRows'))
  // The counters are final only here: an earlier manifest would show zeros for tables not yet
  // written.
  const files = await folder.writeManifest({
    product: 'KOLVENPOS',
    generatedAt,
    seller: sellerOf(db),
    range: { from: range.from ?? null, to: range.to ?? null },
    counts,
    retention: RETENTION,
  })
  const { invoices, signed, cleared, failed } = counts
  return { folder: folder.path, invoices, signed, cleared, failed, files }
}

/** The stored bytes as they are: the hash and the signature cover their white space too. */
async function writeDocuments(folder: ArchiveFolder, record: ArchivedRecord): Promise<IndexRow> {
  const { invoiceNumber, saleId, uuid, xmlHash, xmlBase64, clearedXmlBase64 } = record
  // A record without an invoice number is filed under its sale instead.
  const base = baseName(invoiceNumber ?? saleId, uuid)
  async function write(name: string, base64: string): Promise<string> {
    await folder.write(name, Buffer.from(base64, 'base64'))
    return name
  }
  // The marker stands in the hash column of a document that was not signed. What is stored for it
  // goes out as JSON, and the record returns without a signed file, which makes the index count it
  // as failed.
  if (xmlHash === UNSIGNED) {
    await write(`failed/${base}.json`, xmlBase64)
    return record
  }
  const signedFile = await write(`xml/${base}.signed.xml`, xmlBase64)
  // Null or empty text writes no file and leaves the name undefined.
  const clearedFile = clearedXmlBase64 ? await write(`xml/${base}.cleared.xml`, clearedXmlBase64) : undefined
  return { ...record, signedFile, clearedFile }
}

function stopWhenAborted(signal: AbortSignal): void {
  if (signal.aborted) throw refusal(printingMessages.archiveStopped)
}

function sellerOf(db: Reader) {
  // each invoice names its seller, so the archive is complete without this
  const profile = attempt('zatca:export-archive', () => findRow(db, companyProfiles, ONLY_ROW))
  // An empty legal name falls back to the plain name, and what is still empty becomes null, hence
  // the operator that also skips empty strings.
  return { name: profile?.legalName || profile?.name || null, vatNumber: profile?.vatNumber || null }
}

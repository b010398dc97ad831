/*
 * Builds the bytes of a workbook, section by section. Each sheet gets its name, widths and formats
 * first, and then its lines in reading order: opening, labels, rows in slices, totals. One sheet
 * namer serves the whole workbook, since it remembers the names that are taken and counts the
 * sheets. Only the first sheet carries the full letterhead, and the others repeat just the title.
 */
import type { ExportSection, TableExportInput } from '#contract/table-export.ts'
import { type ColumnLayout, WorkbookWriter } from '#main/spreadsheets/index.ts'
import { cellText } from './cell-text.ts'
import { type Letterhead, timeText } from './letterhead.ts'
import { rowSlices } from './row-slices.ts'
import { sheetNamer } from './sheet-namer.ts'

const TEXTS = {
  rtl: { vat: 'الرقم الضريبي', exported: 'أُصدر' },
  ltr: { vat: 'VAT', exported: 'Exported' },
} as const

/**
 * Widths are judged by the first rows and the totals, so measuring costs no more for 50,000 rows
 * than for 500.
 */
const MEASURED_ROWS = 500
const PADDING = 2
const WIDEST = 60

/** One sheet for each section. */
export async function tableWorkbook(table: TableExportInput, letterhead: Letterhead): Promise<Uint8Array> {
  // The writer is disposed of when the function ends, even by an error, so the bytes must be
  // awaited before returning.
  await using workbook = new WorkbookWriter()
  const nameSheet = sheetNamer()
  for (const [index, section] of table.sections.entries()) {
    const { heading, columns, rows, footer } = section
    const sheet = await workbook.addSheet({
      name: nameSheet(heading || table.title),
      columns: columnLayouts(section),
      rightToLeft: table.direction === 'rtl',
    })
    const opening = index === 0 ? openingLines(table, letterhead) : [table.title]
    await sheet.addRows([
      ...opening.map(line => [line]),
      [],
      ...(heading ? [[heading]] : []),
      columns.map(({ label }) => label),
    ])
    for await (const slice of rowSlices(rows)) await sheet.addRows(slice)
    if (footer) await sheet.addRows([footer])
  }
  return await workbook.toBytes()
}

function openingLines(table: TableExportInput, { company, exporter, exportedAt }: Letterhead): string[] {
  const texts = TEXTS[table.direction]
  const vat = company.vatNumber ? ` — ${texts.vat} ${company.vatNumber}` : ''
  return [
    table.title,
    ...(company.name ? [company.name + vat] : []),
    ...(table.subtitle ? [table.subtitle] : []),
    `${texts.exported} ${timeText(exportedAt)} — ${exporter}`,
  ]
}

/** An amount that doesn't fit shows as "###", so amounts are measured as shown, and so are the totals. */
function columnLayouts({ columns, rows, footer }: ExportSection): ColumnLayout[] {
  // Without totals an empty row is measured, which adds no length.
  const measured = [...rows.slice(0, MEASURED_ROWS), footer ?? []]
  return columns.map((column, index) => {
    const isMoney = column.kind === 'money'
    const longest = Math.max(column.label.length, ...measured.map(row => cellText(row[index], column).length))
    // The amount 12,000.50 has nine characters and would get 11, but is raised to 14. A text of
    // 200 is cut to 60.
    return {
      width: Math.min(WIDEST, Math.max(longest + PADDING, isMoney ? 14 : 8)),
      numberFormat: isMoney ? '#,##0.00' : undefined,
    }
  })
}

import { type Html, html, joinPresent, trustedHtml } from '#common/documents/html.ts'
import type { Cell, TableExportInput } from '#contract/table-export.ts'
import { cellText } from './cell-text.ts'
import { type CompanyHeader, type Letterhead, timeText } from './letterhead.ts'
import { needsLandscape, type PagePart, type PlacedColumn } from './page-parts.ts'
import { FONTS, pageStyle } from './page-style.ts'
import { rowSlices } from './row-slices.ts'

const TEXTS = {
  rtl: {
    language: 'ar',
    vat: 'الرقم الضريبي',
    cr: 'السجل التجاري',
    exported: 'تاريخ الإصدار',
    by: 'بواسطة',
    noData: 'لا توجد بيانات',
  },
  ltr: { language: 'en', vat: 'VAT no.', cr: 'CR no.', exported: 'Exported', by: 'By', noData: 'No data' },
} as const
type Texts = (typeof TEXTS)[keyof typeof TEXTS]

/** Only such a word may break in its middle; if all could, one long note would squeeze the other columns. */
const LONG_WORD = /\S{25}/

/** The browser's memory for one table grows with the square of its length, so a long one starts anew. */
const ROWS_IN_ONE_TABLE = 1000

/** The page that is printed to PDF, in pieces: other requests run between them. */
export async function* tablePage(
  { title, subtitle, direction }: TableExportInput,
  parts: readonly PagePart[],
  { company, exporter, exportedAt }: Letterhead,
): AsyncGenerator<string> {
  const texts = TEXTS[direction]
  const exported = html`${texts.exported}: <span dir="ltr">${timeText(exportedAt)}</span>`
  const by = html`${texts.by}: <bdi>${exporter}</bdi>`
  yield `${html`<!doctype html><html lang="${texts.language}" dir="${direction}">
<head><meta charset="utf-8"><title>${title}</title>
<style>${trustedHtml(pageStyle(needsLandscape(parts)))}</style></head>
<body>${band(company, texts)}<h1>${title}</h1>
<p>${joinPresent([subtitle && html`<bdi>${subtitle}</bdi>`, exported, by], ' · ')}</p>`}`
  for (const part of parts) for await (const piece of partOfPage(part, texts)) yield `${piece}`
  yield '</body></html>'
}

/** The browser lays this out apart from the page, so it brings its own style. */
export const pageFooter = (title: string): string =>
  `${html`<div style="width: 100%; padding: 0 10mm; color: #6b7280; font: 9px ${FONTS}; text-align: center">
<bdi>${title}</bdi> — <span class="pageNumber"></span> / <span class="totalPages"></span></div>`}`

function band({ name, legalName, vatNumber, crNumber, address, logo }: CompanyHeader, texts: Texts): Html {
  const facts = joinPresent(
    [
      vatNumber && `${texts.vat}: ${vatNumber}`,
      crNumber && `${texts.cr}: ${crNumber}`,
      address && html`<bdi>${address}</bdi>`,
    ],
    ' · ',
  )
  return html`<header><div><strong>${name || legalName}</strong>${facts && html`<p>${facts}</p>`}</div>
${logo && html`<img src="${logo}" alt="">`}</header>`
}

async function* partOfPage({ heading, columns, rows, footer }: PagePart, texts: Texts): AsyncGenerator<Html> {
  const cellsOf = (row: readonly Cell[]) => columns.map(column => cellOf(row[column.index], column))
  const labels = columns.map(({ kind, label }) => html`<th class="${kind}">${label}</th>`)
  const tableStart = html`<table><thead><tr>${labels}</tr></thead><tbody>`
  yield html`${heading && html`<h2>${heading}</h2>`}${tableStart}`
  if (rows.length === 0)
    yield html`<tr><td class="empty" colspan="${columns.length}">${texts.noData}</td></tr>`
  for (let from = 0; from < rows.length; from += ROWS_IN_ONE_TABLE) {
    if (from > 0) yield html`</tbody></table>${tableStart}`
    for await (const slice of rowSlices(rows.slice(from, from + ROWS_IN_ONE_TABLE)))
      yield html`${slice.map(row => html`<tr>${cellsOf(row)}</tr>`)}`
  }
  // not in a <tfoot>, which would repeat the totals on every page
  yield html`${footer && html`<tr class="totals">${cellsOf(footer)}</tr>`}</tbody></table>`
}

function cellOf(cell: Cell | undefined, column: PlacedColumn): Html {
  const text = cellText(cell, column)
  if (column.kind !== 'text') return html`<td class="${column.kind}">${text}</td>`
  return LONG_WORD.test(text) ? html`<td class="unbroken">${text}</td>` : html`<td>${text}</td>`
}

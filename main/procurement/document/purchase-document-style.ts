/*
 * Holds the stylesheets for a printed purchase document, one for A4 sheets and one for paper
 * rolls. Both start from the same base rules and append their own, so a later rule of equal
 * specificity wins over the base. The column rules go by position: the first column is text
 * aligned to the start and the second is narrow, so they rely on the order in which the table's
 * columns are built.
 */
import { isNarrow } from '#common/documents/sale-parts.ts'

/**
 * The thead rule lets the column headings repeat when the table runs onto another page, and
 * pre-line keeps the line breaks typed into notes and footer.
 */
const COMMON = `body { color: #000; background: #fff; line-height: 1.45; }
h1 { margin: 0; text-align: center; line-height: 1.3; }
.pd-logo { display: block; max-height: 18mm; margin: 0 auto 4px; }
.pd-title { margin: 2px 0 8px; font-weight: 700; text-align: center; text-transform: uppercase; }
.pd-row { display: flex; justify-content: space-between; align-items: baseline; gap: 8px; break-inside: avoid; }
.pd-row > :first-child { flex: none; max-width: 55%; }
.pd-row > :last-child { min-width: 0; text-align: end; }
.pd-rule { margin: 8px 0; border-top: 1px dashed #000; }
table { width: 100%; border-collapse: collapse; }
thead { display: table-header-group; }
tr, .pd-totals, .pd-footer { break-inside: avoid; }
th, td { padding: 3px 2px; text-align: end; vertical-align: baseline; overflow-wrap: normal; }
th { border-bottom: 1px solid #000; }
th:first-child, td:first-child { padding-inline-start: 0; text-align: start; overflow-wrap: anywhere; }
th:last-child, td:last-child { padding-inline-end: 0; }
th:nth-child(2) { width: 12%; }
.pd-small { font-size: 0.85em; }
.pd-totals { margin-top: 8px; }
.pd-total { margin: 3px 0; padding-top: 3px; border-top: 1px solid #000; font-size: 1.15em; font-weight: 800; }
.pd-footer { margin-top: 10px; text-align: center; white-space: pre-line; }`

/**
 * Item and quantity take 30% and 12% of the width, which leaves 58% for the other six columns.
 */
export const A4_STYLE = `${COMMON}
body { width: 100%; font-size: 13px; }
h1 { font-size: 20px; }
.pd-logo { max-width: 48mm; }
.pd-details { columns: 2; column-gap: 12mm; }
.pd-details .pd-row, td { border-bottom: 1px solid #d5dae2; }
.pd-details .pd-row { padding: 2px 0; }
th:first-child { width: 30%; }
td .mono { font-size: 0.92em; }
.pd-totals { width: 50%; margin-inline-start: auto; }`

/** The body keeps within the page's margins, or the printer would cut off the side of every line. */
export const rollStyle = (paperWidthMm: number): string => `${COMMON}
body { width: ${paperWidthMm}mm; max-width: 100%; font-size: 11px; }
h1 { font-size: 14px; }
.pd-logo { max-width: 36mm; filter: grayscale(1); }
${isNarrow(paperWidthMm) ? '.mono { font-size: 0.9em; }' : ''}
td { border-bottom: 1px dotted #000; }
th:first-child { width: 58%; }
th:last-child { width: 30%; }`

/*
 * Builds the stylesheet of the café layout as one string, for a roll or an A4 page. The kind of
 * paper picks the colours and, together with the sheet's width, a set of font sizes, which are
 * filled into rules shared by both. The rules for the column layout and then for the paper come
 * last, so that they win over shared ones of equal weight. The "cf-" classes have to match the
 * markup that `buildCafeInvoice` writes.
 */
import { isNarrow, SIGNED_QR_ON_ROLL } from './sale-parts.ts'

const IN_COLOUR = {
  text: '#1d2430',
  accent: '#1b2f55',
  rule: '#b8923a',
  faintRule: '#c5cbd5',
}
/**
 * Typed by the coloured set, so a colour added there must be given here too before it compiles.
 */
const BLACK: typeof IN_COLOUR = {
  text: '#000',
  accent: '#000',
  rule: '#000',
  faintRule: '#000',
}

// in pixels
const ON_A4 = { firm: 18, table: 11, name: 12, unitPrice: 11, quantityHead: 11, grand: 16, spacing: 2 }
/**
 * The smallest sizes go to the quantity's heading, which may not wrap, and to the unit price.
 */
const NARROW = { firm: 16, table: 10, name: 11, unitPrice: 9, quantityHead: 8, grand: 14, spacing: 0.6 }
const WIDE = { firm: 19, table: 11, name: 12, unitPrice: 10, quantityHead: 10, grand: 17, spacing: 0.6 }

/**
 * `sheetMm` is the width of the sheet, not of the page; on A4 the sheet stands centred with room
 * at both sides.
 */
export function cafeInvoiceStyle(isRoll: boolean, sheetMm: number): string {
  const colour = isRoll ? BLACK : IN_COLOUR
  // Matters to a roll alone. The choice of columns at the end asks about the width again, and does
  // so for A4 as well.
  const rollSize = isNarrow(sheetMm) ? NARROW : WIDE
  const size = isRoll ? rollSize : ON_A4
  const dashed = `1px dashed ${colour.rule}`
  const dotted = `1px dotted ${colour.faintRule}`
  // The four column widths add up to 100% on both papers: 42 + 20 + 14 + 24 on a roll, 44 + 20 +
  // 12 + 24 on A4. Change one and another has to give way. `break-inside: avoid` keeps a row, the
  // box of totals and the QR code whole at a page break, and `break-before: avoid` holds the
  // footer to what stands before it.
  return `body { color: ${colour.text}; font-size: 12px; line-height: 1.5; }
.cf-sheet { width: ${sheetMm}mm; max-width: 100%; margin: 0 auto; padding: 3.5mm 3mm; background: #fff; }
.cf-center, .cf-titles { padding-bottom: 6px; margin-bottom: 6px; border-bottom: ${dashed}; }
.cf-center, .cf-titles, .cf-meta, .cf-qty, .cf-qr, .cf-footer { text-align: center; }
.cf-firm, .cf-titles, .cf-heading, .cf-table th, .cf-grand, .cf-footer { color: ${colour.accent}; }
.cf-logo { display: block; max-width: 48mm; max-height: 24mm; margin: 0 auto 4px; }
.cf-firm { font-size: ${size.firm}px; font-weight: 800; line-height: 1.35; }
.cf-meta, .cf-kv, .cf-note { font-size: 10px; }
.cf-title { font-size: 15px; font-weight: 800; }
.cf-subtitle { font-size: 9px; letter-spacing: ${size.spacing}px; }
.cf-row, .cf-kv { display: flex; justify-content: space-between; align-items: baseline; gap: 0 8px; break-inside: avoid; }
.cf-row { padding: 2px 0; border-bottom: ${dotted}; font-size: 11px; }
.cf-row > :nth-child(2), .cf-kv > :nth-child(2) { flex: none; max-width: 70%; margin-inline-start: auto; text-align: end; }
.cf-wrapping { flex-wrap: wrap; }
.cf-wrapping > :nth-child(2) { max-width: 100%; }
.cf-heading { margin-top: 6px; padding-top: 4px; border-top: ${dashed}; font-size: 11px; font-weight: 800; }
.cf-buyer { padding-top: 3px; font-size: 11px; }
.cf-bname { font-size: 12px; font-weight: 700; }
.cf-table { width: 100%; margin: 6px 0; border-collapse: collapse; font-size: ${size.table}px; }
.cf-table tr { break-inside: avoid; }
.cf-table th { padding: 3px 0; border-bottom: ${dashed}; font-weight: 700; text-align: center; overflow-wrap: normal; }
.cf-table th:nth-child(1) { width: ${isRoll ? 42 : 44}%; }
.cf-table th:nth-child(2) { width: 20%; }
.cf-table th:nth-child(3) { width: ${isRoll ? 14 : 12}%; font-size: ${size.quantityHead}px; white-space: nowrap; }
.cf-table th:nth-child(4) { width: 24%; }
.cf-table td { padding: 3px 1px; border-bottom: ${dotted}; vertical-align: baseline; }
.cf-table .mono { overflow-wrap: normal; }
.cf-pname { font-size: ${size.name}px; font-weight: 700; }
.cf-unit, .cf-total { text-align: end; }
.cf-unit .mono, .cf-total .mono { display: inline; }
.cf-unit { font-size: ${size.unitPrice}px; }
.cf-total { font-weight: 800; }
.cf-box { margin: 6px 0; break-inside: avoid; }
.cf-box .cf-row { border-bottom: 0; }
.cf-grand { font-size: ${size.grand}px; font-weight: 800; }
.cf-qr { padding: 8px 0 4px; border-top: ${dashed}; break-inside: avoid; }
.cf-qr img { display: block; box-sizing: content-box; width: 112px; height: 112px; margin: 0 auto; padding: 4px;
  border: 1px solid ${IN_COLOUR.faintRule}; background: #fff; image-rendering: pixelated; }
.cf-pending { font-weight: 700; }
.cf-footer { padding-top: 3px; font-size: 11px; font-weight: 600; }
.cf-pending, .cf-footer { break-before: avoid; }
${isNarrow(sheetMm) ? NARROW_COLUMNS : WIDE_COLUMNS}
${isRoll ? onRoll(sheetMm) : ON_PAGE}`
}

// A wide sheet takes room from the item's name to keep an amount and its currency on one line; a narrow one has none.
const WIDE_COLUMNS = '.cf-table:not(.cf-long-numbers) .mono { white-space: nowrap; }'
/**
 * With a fixed layout the columns keep the widths of the head cells, however long the cells below
 * are. A table with long numbers is left out, so its columns can grow with them.
 */
const NARROW_COLUMNS = '.cf-table:not(.cf-long-numbers) { table-layout: fixed; }'

// On a roll the page's 3 mm margins take the place of the sheet's side padding; both together would waste 12 mm.
const onRoll = (
  sheetMm: number,
) => `.cf-sheet { padding-inline: clamp(0mm, (100% - ${sheetMm - 6}mm) / 2, 3mm); }
.cf-qr ${SIGNED_QR_ON_ROLL}
.cf-box { padding: 3px 0; border-block: 3px double #000; }`

/**
 * `box-decoration-break: clone` closes the border on each page that the sheet runs over, where it
 * would otherwise be left open at the break. The stripes count rows within the table's body, so
 * the first item stays white and the second is tinted.
 */
const ON_PAGE = `.cf-sheet { border: 1px solid #14181f; box-decoration-break: clone; }
.cf-table tr:nth-child(even) { background: #f3f5f8; }
.cf-box { padding: 4px 6px; border: 1px dashed ${IN_COLOUR.rule}; border-radius: 8px; }`

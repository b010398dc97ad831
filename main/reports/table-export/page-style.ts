// our typeface stands before Arial, which has no Arabic letters on Linux
export const FONTS = `'Segoe UI', Tahoma, 'Noto Sans Arabic', 'IBM Plex Sans Arabic', Arial, sans-serif`

/**
 * `--start` follows the page's direction and not the cell's. Text cells use `plaintext`, which
 * takes the direction from their own first letters, so a plain `start` would put Arabic and
 * English cells of one column on different sides. Amounts, numbers and dates are isolated left to
 * right, which keeps signs and separators in place on an Arabic page. The break rules keep a row
 * whole, a heading with what follows it and the totals with the row above.
 */
export const pageStyle = (landscape: boolean): string => `
@page { size: A4 ${landscape ? 'landscape' : 'portrait'}; margin: 12mm 10mm 14mm }
/* nobody sees the hidden window, and a long table would be laid out a second time for it */
@media screen { body { display: none } }
html { --start: left }
html[dir="rtl"] { --start: right }
body { margin: 0; color: #111827; font: 9.5pt/1.4 ${FONTS} }
header { display: flex; align-items: center; justify-content: space-between; gap: 16px; padding-bottom: 8px;
  border-bottom: 1.5px solid #111827 }
header strong { font-size: 12pt }
header img { max-width: 120px; max-height: 46px }
header, h1, h2, p, .unbroken { overflow-wrap: anywhere }
h1 { margin: 10px 0 2px; font-size: 15pt }
h2 { margin: 16px 0 0; font-size: 11pt; break-after: avoid }
p { margin: 0; color: #4b5563; font-size: 8.5pt }
table { width: 100%; margin-top: 8px; border-spacing: 0 }
tr { break-inside: avoid }
th, td { padding: 3px 6px; border-bottom: 1px solid #d1d5db; text-align: var(--start); vertical-align: top }
th { background: #e5e7eb; vertical-align: bottom }
td { unicode-bidi: plaintext }
.money, .number { text-align: right }
td.money, td.number, td.date { direction: ltr; unicode-bidi: isolate; white-space: nowrap;
  font-variant-numeric: tabular-nums }
.totals { background: #f3f4f6; font-weight: bold; break-before: avoid }
.empty { padding: 12px; color: #4b5563; text-align: center }
`

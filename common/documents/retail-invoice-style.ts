/**
 * Styles the A4 retail invoice; documentPage places the sheet after its own base rules. The frame
 * is a column at least 250 mm high, and the footer's automatic top margin pushes it to the bottom
 * when there are few lines. A4 less two margins of 12 mm leaves 186 mm, so the 190 mm limit takes
 * effect on wider screens, not on paper. Over several pages the table head repeats, while rows,
 * totals and the buyer's block are kept whole. This darkest colour is both the text and the fill
 * behind the white text of the banner, table head, grand total and footer.
 */
const INK = '#14181f'
/**
 * For secondary text such as captions, contact details and the return policy. The payment row sets
 * it too, but its caption would keep the darker colour of "rl-tk" without the later rule that
 * makes it inherit; the same rule keeps the grand total's caption white on its dark fill.
 */
const GREY = '#566070'
/**
 * For the thin lines between cells and rows, and for the frame's inner line. That line is an
 * outline drawn 7 to 8 px inside the frame's edge; border and padding together take 8.4 px, so the
 * content starts just clear of it. Changing the padding, border or offset alone can make them
 * meet.
 */
const RULE = '#d5dae2'

// The page is grey on a screen only: on paper the frame fills its width, and only a band below it would be grey.
export const RETAIL_INVOICE_STYLE = `body { padding: 0 1px; color: ${INK}; font-size: 12px; line-height: 1.5; }
@media screen { body { background: #eef1f6; } }
.rl-frame { display: flex; flex-direction: column; max-width: 190mm; min-height: 250mm; margin: 0 auto; padding: 7px;
  border: 1.4px solid ${INK}; outline: 1px solid ${RULE}; outline-offset: -8px; background: #fff;
  box-decoration-break: clone; }
.rl-band { display: flex; align-items: center; gap: 12px; padding: 12px 14px; border-bottom: 1.4px solid ${INK}; }
.rl-head { flex: 1; text-align: center; }
.rl-logo { display: block; max-width: 44mm; max-height: 30mm; margin: 0 auto 4px; }
.rl-firm { font-size: 22px; font-weight: 800; line-height: 1.35; }
.rl-grey { color: ${GREY}; }
.rl-tax { font-size: 11px; }
.rl-qr { flex: none; max-width: 45%; color: ${GREY}; font-size: 10px; text-align: left; break-inside: avoid; }
.rl-qr img { box-sizing: content-box; width: 120px; height: 120px; padding: 4px; border: 1px solid ${RULE};
  image-rendering: pixelated; }
.rl-pending { flex: 0 0 76px; font-size: 10px; font-weight: 700; text-align: center; }
.rl-banner { display: flex; justify-content: center; align-items: center; gap: 16px; padding: 7px 14px;
  background: ${INK}; color: #fff; }
.rl-subtitle { font-size: 13px; font-weight: 600; letter-spacing: 3px; }
.rl-divider { width: 1px; height: 20px; background: rgba(255, 255, 255, 0.5); }
.rl-title { font-size: 19px; font-weight: 800; }
.rl-reference { padding: 6px 14px; border-bottom: 1px dashed ${GREY}; text-align: center; }
.rl-grid { display: grid; grid-template-columns: 1fr 1fr; border-bottom: 1.4px solid ${INK}; }
.rl-cell, .rl-kv, .rl-totals > div { display: flex; justify-content: space-between; align-items: baseline; gap: 12px; }
.rl-cell { padding: 6px 14px; border-bottom: 1px solid ${RULE}; font-size: 11px; font-weight: 700; }
.rl-cell > :first-child, .rl-kv > :first-child { color: ${GREY}; font-weight: 700; white-space: nowrap; }
.rl-cell > :last-child, .rl-kv > :last-child { text-align: end; }
.rl-section { padding: 8px 14px 4px; border-bottom: 1px solid ${RULE}; font-size: 13.5px; font-weight: 800;
  break-after: avoid; }
.rl-buyer { padding: 6px 14px 8px; border-bottom: 1.4px solid ${INK}; break-inside: avoid; }
.rl-cname { font-size: 14px; font-weight: 800; }
.rl-kv { font-size: 11px; }
.rl-table { width: 100%; border-collapse: collapse; }
.rl-table thead { display: table-header-group; }
.rl-table tr { break-inside: avoid; }
.rl-table th { padding: 6px; border: 1px solid ${INK}; background: ${INK}; color: #fff; font-size: 10px; white-space: nowrap; }
.rl-table td { padding: 5px 6px; border: 1px solid ${RULE}; font-weight: 600; vertical-align: top; }
.rl-table tr:nth-child(even) { background: #f3f5f8; }
.rl-prod, .rl-sku { text-align: center; }
.rl-pname { font-weight: 700; }
.rl-extras { color: ${GREY}; font-size: 10px; font-weight: 400; }
.rl-sku .mono { width: max-content; max-width: 110px; }
.rl-num { text-align: end; white-space: nowrap; }
.rl-line-total .mono { font-weight: 800; }
.rl-totals { align-self: flex-end; width: 400px; max-width: 100%; padding: 10px 14px; break-inside: avoid; }
.rl-sum, .rl-paid { padding: 5px 10px; border-bottom: 1px solid ${RULE}; }
.rl-tk { color: #39424f; font-weight: 700; }
.rl-tv { flex: none; font-weight: 800; }
.rl-grand { margin: 6px 0 2px; padding: 7px 10px; border-radius: 6px; background: ${INK}; color: #fff; font-size: 14.5px; }
.rl-paid { color: ${GREY}; font-size: 10px; }
.rl-grand .rl-tk, .rl-paid .rl-tk { color: inherit; }
.rl-policy { padding: 6px 14px; border-top: 1px solid ${RULE}; color: ${GREY}; font-size: 10px; break-inside: avoid; }
.rl-footer { margin-top: auto; padding: 8px 14px; background: ${INK}; color: #fff; font-weight: 600; text-align: center;
  break-inside: avoid; }
.rl-policy, .rl-footer { break-before: avoid; }`

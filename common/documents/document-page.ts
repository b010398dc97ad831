import type { Direction } from '../label.ts'
import { type Content, type Html, html, trustedHtml } from './html.ts'

interface DocumentPage {
  readonly direction: Direction
  readonly title: string
  readonly paper: { readonly size: string; readonly marginMm: number }
  /** Not escaped, so no typed text. No class may end in "-body": the bundle would take it for the body's rule. */
  readonly style: string
  readonly content: Html
}

const TEXT_FONTS = 'Tajawal, "IBM Plex Sans", "IBM Plex Sans Arabic", "Segoe UI", Tahoma, Arial, sans-serif'
const RUN_FONTS = '"Roboto Mono", "Courier New", monospace'

/**
 * A whole page. Many invoices become one PDF by taking their pages apart, which needs this shape: one bare style
 * element that starts with the only `@page` rule, and a bare body element.
 */
export function documentPage({ direction, title, paper, style, content }: DocumentPage): string {
  const sheet = `@page { size: ${paper.size}; margin: ${paper.marginMm}mm; }
* { box-sizing: border-box; }
body { box-sizing: border-box; margin: 0; direction: ${direction}; font-family: ${TEXT_FONTS};
  overflow-wrap: anywhere; -webkit-print-color-adjust: exact; print-color-adjust: exact; }
bdi, .mono { display: inline-block; max-width: 100%; baseline-source: first; }
bdi { text-align: -webkit-match-parent; text-align: match-parent; }
.currency { font-family: ${TEXT_FONTS}; }
.mono { direction: ltr; unicode-bidi: isolate; font-family: ${RUN_FONTS}; }
${style}`
  return html`<!DOCTYPE html>
<html lang="${direction === 'rtl' ? 'ar' : 'en'}" dir="${direction}">
<head>
<meta charset="UTF-8">
<title>${title}</title>
<style>
${trustedHtml(sheet)}
</style>
</head>
<body>
${content}
</body>
</html>
`.toString()
}

/** A number or a code: monospaced and left to right. It breaks only where a whole line is too short for it. */
export const run = (text: Content): Html => html`<span class="mono">${text}</span>`

/** A typed text keeps its own direction: an English name or a phone number reads rightly among Arabic. */
export const ownDirection = (text: string | null | undefined): Content => text && html`<bdi>${text}</bdi>`

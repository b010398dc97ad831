import type { DocumentCompany } from '#common/documents/document-input.ts'
import { ProgrammingError } from '#main/runtime/index.ts'

/** One transparent pixel. */
const STAND_IN = {
  logoMimeType: 'image/gif',
  logoData: 'R0lGODlhAQABAIAAAAAAAAAAACH5BAEAAAAALAAAAAABAAEAAAICRAEAOw==',
}

/**
 * A logo of 2 MB in each of 500 invoices would be a gigabyte. So they are built with a stand-in, and one style rule
 * of the bundle shows the logo in its place.
 */
export function shareLogo(company: DocumentCompany): { company: DocumentCompany; logoRule: string } {
  const { logoMimeType, logoData } = company
  if (!logoMimeType || !logoData) return { company, logoRule: '' }
  // encoded, so that a text that is no image can't end the rule or the style element
  const address = encodeURI(`data:${logoMimeType};base64,${logoData}`)
  return {
    company: { ...company, ...STAND_IN },
    logoRule: ` img[src$=",${STAND_IN.logoData}"] { content: url("${address}") }`,
  }
}

const head = (logoRule: string): string => `<!DOCTYPE html>
<html lang="ar" dir="rtl"><head><meta charset="utf-8">
<meta http-equiv="Content-Security-Policy" content="default-src 'none'; style-src 'unsafe-inline'; img-src data:">
<title>Invoices</title>
<style>body { margin: 0 } .invoice-copy ~ .invoice-copy { break-before: page }${logoRule}</style>
</head><body><main>`

const PAGE_RULE = /@page\s*\{([^{}]*)\}/

/** Joins whole pages into one. Each starts a new sheet of its own size, and its style holds only inside it. */
export async function* buildInvoiceBundle(
  documents: AsyncIterable<string>,
  logoRule = '',
): AsyncGenerator<string> {
  yield head(logoRule)
  const layouts = new Map<string, string>()
  for await (const document of documents) {
    const style = /<style>(.*?)<\/style>/s.exec(document)?.[1]
    const body = /<body>(.*)<\/body>/s.exec(document)?.[1]
    if (style === undefined || body === undefined || !PAGE_RULE.test(style))
      throw new ProgrammingError('Invalid invoice print template')
    let layout = layouts.get(style)
    if (!layout) {
      layout = `invoice-layout-${layouts.size}`
      layouts.set(style, layout)
      yield scopedStyle(layout, style)
    }
    yield `<section class="invoice-copy ${layout}">${body}</section>`
  }
  yield '</main></body></html>'
}

function scopedStyle(layout: string, style: string): string {
  const page = PAGE_RULE.exec(style)?.[1]
  const rules = style.replace(PAGE_RULE, '').replace(/\bbody\s*\{/g, ':scope {')
  return `<style>@page ${layout} {${page}} .${layout} { page: ${layout} } @scope (.${layout}) {${rules}}</style>`
}

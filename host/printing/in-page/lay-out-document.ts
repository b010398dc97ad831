// These functions are serialized and run in the hidden page, so they must not use outer variables.

import type { Face } from '../typeface.ts'

/** The typeface is loaded before the document comes, because the document's own policy may forbid fonts. */
export async function beginDocument(emptyPage: string, faces: readonly Face[]): Promise<void> {
  // on any other page the document would be without our policy
  if (location.href !== emptyPage) throw new Error(`The hidden page is at ${location.href}`)
  document.open()
  const fonts = faces.map(({ family, source, weight }) => new FontFace(family, source, { weight }))
  for (const font of fonts) document.fonts.add(font)
  await Promise.all(fonts.map(font => font.load()))
}

export function writePiece(html: string): void {
  document.write(html)
}

export async function endDocument(): Promise<void> {
  document.close()
  // they can load nothing, but would show an error page or their own inline text
  for (const frame of document.querySelectorAll('iframe, frame, object, embed')) frame.remove()
  // or the PDF would have links to files and sites
  for (const link of document.querySelectorAll('a, area'))
    for (const name of ['href', 'xlink:href']) link.removeAttribute(name)
  for (const image of document.images) image.loading = 'eager'
  // a damaged logo doesn't stop a receipt
  const loading = [...document.images].filter(image => !image.complete)
  await Promise.allSettled(loading.map(image => image.decode()))
}

/** A constructed sheet comes after the document's own, and no policy forbids it. */
export function addStyle(css: string): void {
  const sheet = new CSSStyleSheet()
  sheet.replaceSync(css)
  document.adoptedStyleSheets = [...document.adoptedStyleSheets, sheet]
}

/** The margins of the document's `@page` rules, in CSS pixels. */
export function pageMargins(): { top: number; right: number; bottom: number; left: number } {
  const probe = document.documentElement.appendChild(document.createElement('div'))
  probe.style.cssText = 'position: absolute; margin: 0'
  for (const { cssRules } of document.styleSheets)
    for (const rule of cssRules)
      if (rule instanceof CSSPageRule && !rule.selectorText) probe.style.cssText += rule.style.cssText
  const style = getComputedStyle(probe)
  const margin = (side: string) => Number.parseFloat(style.getPropertyValue(`margin-${side}`))
  const margins = {
    top: margin('top'),
    right: margin('right'),
    bottom: margin('bottom'),
    left: margin('left'),
  }
  probe.remove()
  return margins
}

export const documentTitle = (): string => document.title

export const contentHeight = (): number => document.documentElement.scrollHeight

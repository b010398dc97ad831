/** A frame has none of its page's fonts, so a document for a frame gets the page's `@font-face` rules. */
export function withPageFonts(html: string): string {
  const faces = [...document.styleSheets].flatMap(fontFacesOf)
  return html.replace('</head>', end => `<style>${faces.join('\n')}</style>${end}`)
}

function fontFacesOf(sheet: CSSStyleSheet): string[] {
  const base = sheet.href ?? document.baseURI
  // a browser extension's sheet can't be read
  if (new URL(base).origin !== location.origin) return []
  return [...sheet.cssRules]
    .filter(rule => rule instanceof CSSFontFaceRule)
    .map(({ cssText }) => cssText.replace(/url\("(.*?)"\)/g, (_, file) => `url("${new URL(file, base)}")`))
}

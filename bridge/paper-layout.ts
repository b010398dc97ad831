/** The paper that a document's `@page` rule asks for. */
interface Paper {
  readonly widthMm: number
  /** A roll is as long as its content; anything else is A4. */
  readonly isRoll: boolean
}

export const PIXELS_PER_MM = 96 / 25.4
const A4: Paper = { widthMm: 210, isRoll: false }

/** Read from the text: a browser drops "80mm auto", which is no page size to it. */
export function paperOf(html: string): Paper {
  const width = /@page\s*\{[^}]*?\bsize:\s*([\d.]+)mm\s+auto/.exec(html)?.[1]
  return width ? { widthMm: Number(width), isRoll: true } : A4
}

/** Lays a loaded document out on the screen as on its paper, margins included; returns its height in pixels. */
export async function layOutAsOnPaper(page: Document, { widthMm }: Paper): Promise<number> {
  const rules = [...page.styleSheets].flatMap(sheet => [...sheet.cssRules])
  // not `instanceof`: a frame has classes of its own
  const pageRule = rules.find((rule): rule is CSSPageRule => rule.cssText.startsWith('@page'))
  // white, or the body's colour would fill the margins, which stay blank on paper
  addStyle(
    page,
    `@media screen { :root {
      box-sizing: border-box; width: ${widthMm}mm; padding: ${pageRule?.style.margin || 0}; overflow: hidden;
      background: white
    } }`,
  )
  const height = () => Math.ceil(page.documentElement.getBoundingClientRect().height)
  height() // a font is fetched only once a layout needs it
  await page.fonts.ready
  return height()
}

export function addStyle(page: Document, css: string): void {
  page.head.append(Object.assign(page.createElement('style'), { textContent: css }))
}

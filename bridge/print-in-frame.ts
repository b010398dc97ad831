import { webFailures } from '#contract/messages/web-failures.ts'
import { withPageFonts } from './page-fonts.ts'
import { addStyle, layOutAsOnPaper, PIXELS_PER_MM, paperOf } from './paper-layout.ts'

const FRAME_LIFETIME_MS = 60_000

/** Opens the browser's print dialog for a document, in a hidden frame where none of its scripts run. */
export async function printInFrame(html: string): Promise<void> {
  const frame = document.createElement('iframe')
  frame.title = 'طباعة الفاتورة'
  frame.setAttribute('sandbox', 'allow-same-origin allow-modals')
  frame.style.cssText = 'position: fixed; width: 0; height: 0; border: 0'
  frame.srcdoc = withPageFonts(html)
  const remove = () => frame.remove()
  await new Promise(loaded => {
    frame.addEventListener('load', loaded, { once: true })
    document.body.append(frame)
  })
  try {
    const page = frame.contentWindow
    if (!page) throw new Error(webFailures.printingNotOpened.ar)
    await sizePaper(page.document, html)
    page.addEventListener('afterprint', remove, { once: true })
    const focused = document.activeElement
    page.focus()
    page.print()
    if (focused instanceof HTMLElement) focused.focus() // or the next scan would go into the frame
    setTimeout(remove, FRAME_LIFETIME_MS) // for browsers that never say when printing has ended
  } catch (failure) {
    remove()
    throw failure
  }
}

/** Waits for the fonts, and gives a roll the length of its content. */
async function sizePaper(page: Document, html: string): Promise<void> {
  const paper = paperOf(html)
  const height = await layOutAsOnPaper(page, paper)
  // a millimetre more, so that rounding never pushes the last line onto a second page
  const lengthMm = Math.ceil(height / PIXELS_PER_MM) + 1
  if (paper.isRoll) addStyle(page, `@page { size: ${paper.widthMm}mm ${lengthMm}mm }`)
}

import type { Tab } from './paper-browser.ts'

const ANSWER_MS = 1000

/**
 * Opening a page and loading its typeface or library is most of a receipt's time, so each job that ends leaves a page for
 * the next: a fresh one, or its own where that can be cleared. Returns the function that takes one.
 */
export function keepSparePage<Page extends Tab>(
  open: () => Promise<Page>,
  clear?: (used: Page) => Promise<void>,
): () => Promise<Page> {
  let spare: Promise<Page | undefined> | undefined

  async function takeSpare(): Promise<Page | undefined> {
    const taken = spare
    spare = undefined
    const page = await taken
    try {
      await page?.step(page.page.send('Runtime.evaluate', { expression: '0' }), ANSWER_MS)
      return page
    } catch {
      // it has crashed, or the browser has frozen it as an idle tab
      page?.[Symbol.dispose]()
      return undefined
    }
  }

  /** If this fails, the next job opens a page itself and reports why that can't be done. */
  async function renew(used: Page): Promise<Page | undefined> {
    try {
      if (clear) {
        await clear(used)
        return used
      }
    } catch {
      // it has crashed, and a fresh one takes its place
    }
    used[Symbol.dispose]()
    return open().catch(() => undefined)
  }

  return async () => {
    const page = (await takeSpare()) ?? (await open())
    return {
      ...page,
      [Symbol.dispose]() {
        if (spare) page[Symbol.dispose]()
        else spare = renew(page)
      },
    }
  }
}

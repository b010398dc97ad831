import type { Tab } from './paper-browser.ts'

const ANSWER_MS = 1000

/**
 * Opening a page and loading its typeface or library is most of a receipt's time, so each job that ends leaves a fresh
 * page for the next. Returns the function that takes one.
 */
export function keepSparePage<Page extends Tab>(open: () => Promise<Page>): () => Promise<Page> {
  let spare: Promise<Page | undefined> | undefined

  async function takeSpare(): Promise<Page | undefined> {
    const taken = spare
    spare = undefined
    const hidden = await taken
    try {
      await hidden?.step(hidden.page.send('Runtime.evaluate', { expression: '0' }), ANSWER_MS)
      return hidden
    } catch {
      // it has crashed, or the browser has frozen it as an idle tab
      hidden?.[Symbol.dispose]()
      return undefined
    }
  }

  return async () => {
    const hidden = (await takeSpare()) ?? (await open())
    return {
      ...hidden,
      [Symbol.dispose]() {
        hidden[Symbol.dispose]()
        // if this fails, the next job opens a page itself and reports why that can't be done
        spare ??= open().catch(() => undefined)
      },
    }
  }
}

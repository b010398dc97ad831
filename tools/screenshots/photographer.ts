import { join } from 'node:path'
import type { Label } from '#renderer/ui/language.ts'
import { root } from '../root.ts'
import type { Page } from '../window/page.ts'

export interface View {
  readonly name: string
  /** Navigates to the view from any workspace page; `text` translates a label to the current language. */
  readonly open: (page: Page, text: (label: Label) => string) => Promise<void>
}

const FOLDER = join(root, 'screenshots')
const LANGUAGES = [
  { language: 'ar', direction: 'rtl' },
  { language: 'en', direction: 'ltr' },
] as const
const THEMES = ['light', 'dark'] as const
const SIZES = [
  [1440, 900],
  [960, 640],
] as const

/** Screenshots the views in both languages and themes, at the default and the minimum window size. */
export async function photograph(page: Page, views: readonly View[]): Promise<void> {
  for (const { language, direction } of LANGUAGES)
    for (const theme of THEMES) {
      await setLook(page, { direction, theme })
      for (const { name, open } of views) {
        await open(page, (label: Label) => label[language])
        for (const [width, height] of SIZES) {
          await page.resize(width, height)
          await page.evaluate(`(${settled})()`)
          await page.screenshot(join(FOLDER, `${name}-${language}-${theme}-${width}x${height}.png`))
        }
      }
    }
}

/** Stores language and theme, then reloads: the screens read them only at load. */
export async function setLook(page: Page, look: object): Promise<void> {
  const entry = 'brisk-counter-shell'
  await page.evaluate(`localStorage.setItem('${entry}', JSON.stringify({
    ...JSON.parse(localStorage.getItem('${entry}')), ...${JSON.stringify(look)},
  }))`)
  await page.reload()
}

/** Waits until nothing is loading and the DOM has been quiet for 150 ms. Serialized and run in the page. */
async function settled(): Promise<void> {
  await document.fonts.ready
  await new Promise<void>((resolve, reject) => {
    const finish = () => {
      if (!document.querySelector('.animate-spin, [aria-busy=true]')) resolve()
    }
    let quiet = setTimeout(finish, 150)
    new MutationObserver(() => {
      clearTimeout(quiet)
      quiet = setTimeout(finish, 150)
    }).observe(document, { subtree: true, childList: true, characterData: true, attributes: true })
    setTimeout(() => reject(new Error('The page does not come to rest')), 5000)
  })
}

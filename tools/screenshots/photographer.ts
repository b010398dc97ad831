import { join } from 'node:path'
import type { Label } from '#renderer/ui/language.ts'
import { root } from '../root.ts'
import { patienceMs } from '../window/eventually.ts'
import type { Page } from '../window/page.ts'
import { attempt } from './attempt.ts'

export interface View {
  readonly name: string
  /** Navigates to the view from any workspace page; `text` translates a label to the current language. */
  readonly open: (page: Page, text: (label: Label) => string) => Promise<void>
  /** It is opened from the view before it in the list. */
  readonly goesOn?: true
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

/** The views that the command line names, in whole or in part; without any, all are taken. */
const words = process.argv.slice(2)
export const takesAll: boolean = words.length === 0
const offered = new Set<string>()

/** Each word of the command line was a view's whole name, and that one is taken. */
export const allTaken = (): boolean => !takesAll && words.every(word => offered.has(word))

/** What the command line names and no view was called so far. */
export const unknownWords = (): string[] =>
  words.filter(word => ![...offered].some(name => name.includes(word)))

/**
 * Screenshots the views in both languages and themes, at the default and the minimum window size: those that the
 * command line names.
 */
export async function photograph(page: Page, views: readonly View[]): Promise<void> {
  const names = views.map(({ name }) => name)
  for (const name of names) offered.add(name)
  const isNamed = (name: string) =>
    takesAll || words.some(word => (names.includes(word) ? name === word : name.includes(word)))
  const needed = views.filter((_, index) => {
    const next = views.findIndex((view, at) => at > index && !view.goesOn)
    return views.slice(index, next < 0 ? undefined : next).some(({ name }) => isNamed(name))
  })
  if (needed.length === 0) return
  for (const { language, direction } of LANGUAGES) {
    const missing = new Set<string>()
    for (const theme of THEMES) {
      await setLook(page, { direction, theme })
      let isBeforeTaken = true
      for (const view of needed) {
        const takeView = async () => {
          if (view.goesOn && !isBeforeTaken) throw new Error('The view before it is missing')
          await take(page, view, language, theme, isNamed(view.name))
        }
        // what failed in the light would fail again in the dark, a minute later
        isBeforeTaken = !missing.has(view.name) && (await attempt(`${view.name}-${language}`, takeView))
        if (isBeforeTaken) continue
        missing.add(view.name)
        await page.reload() // closes what the view has left open
      }
    }
  }
}

async function take(
  page: Page,
  { name, open }: View,
  language: 'ar' | 'en',
  theme: string,
  isNamed: boolean,
) {
  const settle = () => page.evaluate(`(${settled})(${patienceMs})`)
  await open(page, label => label[language])
  await settle()
  if (!isNamed) return
  for (const [width, height] of SIZES) {
    await page.resize(width, height)
    await settle()
    await page.screenshot(join(FOLDER, `${name}-${language}-${theme}-${width}x${height}.png`))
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
async function settled(patienceMs: number): Promise<void> {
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
    setTimeout(() => reject(new Error('The page does not come to rest')), patienceMs)
  })
}

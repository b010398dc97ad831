import { readFile } from 'node:fs/promises'
import { createRequire } from 'node:module'

const FAMILY = 'IBM Plex Sans Arabic'
const FILES = '@fontsource/ibm-plex-sans-arabic/files/ibm-plex-sans-arabic'
const WEIGHTS = ['400', '600', '700']
/** The last is tried first, so digits and signs come from the Latin one, as on the screens. */
const SUBSETS = ['arabic', 'latin']

const fileOf = (subset: string, weight: string): string => `${FILES}-${subset}-${weight}-normal.woff2`
/** Within node_modules. An installed build brings these along. */
export const TYPEFACE_FILES = WEIGHTS.flatMap(weight => SUBSETS.map(subset => fileOf(subset, weight)))

export interface Face {
  readonly family: string
  readonly weight: string
  /** As the `src` of a `@font-face` rule, with the file's bytes in it. */
  readonly source: string
}

export function readTypeface(): Promise<Face[]> {
  const { resolve } = createRequire(import.meta.url)
  return Promise.all(
    WEIGHTS.flatMap(weight =>
      SUBSETS.map(async subset => {
        const bytes = await readFile(resolve(fileOf(subset, weight)), 'base64')
        return { family: FAMILY, weight, source: `url(data:font/woff2;base64,${bytes})` }
      }),
    ),
  )
}

/**
 * The browser lays a footer out apart from the page, and doesn't wait for its fonts to load. These are in its
 * cache, because the page has loaded the same sources.
 */
export async function footerStyle(): Promise<string> {
  const rules = (await readTypeface()).map(
    ({ family, weight, source }) =>
      `@font-face { font-family: "${family}"; font-weight: ${weight}; src: ${source} }`,
  )
  return `<style>${rules.join('')} body { font-family: "${FAMILY}" }</style>`
}

/*
 * For each lazy page that a retail shop shows, takes the median time of a first opening and, as
 * the baseline, of a second one in the same document. `measurePage` drives the clicks, while
 * `watchOpening` does the timing inside the page, so the trip between this process and the browser
 * is not counted. The watcher has to be in place before the click, and its result waits in the
 * global `opening`.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { gzipSync } from 'node:zlib'
import { shellUi } from '#renderer/shell/labels.ts'
import {
  DEFAULT_ROUTE_ID,
  getShellRoute,
  isRouteVisibleForMode,
  SHELL_ROUTES,
  type ShellRoute,
} from '#renderer/shell/routes.ts'
import { startApplication } from '../window/application.ts'
import type { Page } from '../window/page.ts'
import { chooseRetail, employ, signIn } from '../window/small-shop.ts'
import { type Figure, median } from './figure.ts'
import { kilobytes } from './script-size.ts'

const ROUNDS = 5

interface Opening {
  /** From the click on the sidebar entry until the page's heading is rendered. */
  readonly milliseconds: number
  /** The paths of the scripts that were loaded for it. */
  readonly scripts: readonly string[]
}

/** Measures the first opening of each lazy-loaded page. */
export async function measurePages(): Promise<Figure[]> {
  const folder = mkdtempSync(join(tmpdir(), 'kolvenpos-bench-'))
  const figures: Figure[] = []
  try {
    await using application = await startApplication({ folder })
    const page = await chooseRetail(application)
    await employ(page)
    await signIn(page)
    for (const route of SHELL_ROUTES) {
      // the default page is open from the start
      if (route.id === DEFAULT_ROUTE_ID || !isRouteVisibleForMode(route.id, 'retail')) continue
      const figure = await measurePage(page, route)
      if (figure) figures.push(figure)
    }
  } finally {
    rmSync(folder, { recursive: true, force: true })
  }
  return figures
}

async function measurePage(page: Page, route: ShellRoute): Promise<Figure | undefined> {
  const first: number[] = []
  const again: number[] = []
  let size = 0
  for (let round = 0; round < ROUNDS; round++) {
    // A reload drops the modules already evaluated, so each round has a first opening of its own.
    await page.reload()
    const { milliseconds, scripts } = await open(page, route)
    // Without a newly loaded script there is nothing lazy to measure, and the route gets no
    // figure.
    if (scripts.length === 0) return undefined
    size = kilobytes(scripts, gzipSync)
    first.push(milliseconds)
    // Going back to the default page makes the second opening a real change of page, with the
    // scripts already there.
    await open(page, getShellRoute(DEFAULT_ROUTE_ID))
    again.push((await open(page, route)).milliseconds)
  }
  return {
    name: `opening ${route.id}, which loads ${size.toFixed(1)} KB with gzip`,
    measured: median(first),
    against: median(again),
    reference: 'opening it again',
    unit: 'ms',
    aim: { ratio: 3 },
  }
}

async function open(page: Page, { label }: ShellRoute): Promise<Opening> {
  await page.evaluate(`(${watchOpening})()`)
  await page.within('navigation', shellUi.modules.ar).click('button', label.ar)
  return await page.evaluate('opening')
}

/** Waits for the current page, then times the next navigation. Serialized and run in the page. */
async function watchOpening(): Promise<void> {
  const frame = () => new Promise(resolve => requestAnimationFrame(resolve))
  const heading = () => document.querySelector('main h1')
  const scripts = () =>
    performance
      .getEntriesByType('resource')
      .flatMap(({ name }) => (name.endsWith('.js') ? new URL(name).pathname : []))
  while (!heading()) await frame()
  const present = heading()
  // Resource entries are appended, so cutting off this many later leaves the scripts that came
  // with the click: 12 before and 14 after give the last two.
  const loaded = scripts()

  async function next(): Promise<Opening> {
    const press = await new Promise<Event>(resolve =>
      addEventListener('click', resolve, { once: true, capture: true }),
    )
    // The old heading may stay for some frames, so a different h1 element is needed, not just any.
    while (!heading() || heading() === present) await frame()
    // A frame callback runs before painting; by the next one the heading has been rendered.
    await frame()
    return {
      milliseconds: performance.now() - press.timeStamp,
      scripts: scripts().slice(loaded.length),
    }
  }
  // `next()` runs up to its first await at once, so the listener is registered before
  // `page.evaluate` returns and the click follows.
  Object.assign(globalThis, { opening: next() })
}

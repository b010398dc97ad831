import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import { DEFAULT_ROUTE_ID } from '#renderer/shell/routes.ts'
import { startApplication } from '../window/application.ts'
import type { Point } from '../window/in-page.ts'
import type { Page } from '../window/page.ts'
import { employ, signIn } from '../window/small-shop.ts'
import { fillBigMenu, MENU_ITEMS } from './big-menu.ts'
import { type Figure, median } from './figure.ts'
import { openRoute } from './press-button.ts'

const OPENINGS = 9
const TAPS = 21
const BETWEEN_TAPS_MS = 300

/** Two cafés with the same menu, one with pictures. They take turns, so that a busy moment slows both. */
export async function measureCafeRegister(): Promise<Figure[]> {
  const folder = mkdtempSync(join(tmpdir(), 'kolvenpos-bench-'))
  try {
    await using pictured = await startApplication({ folder: mkdtempSync(join(folder, 'a')), track: 'cafe' })
    await using plain = await startApplication({ folder: mkdtempSync(join(folder, 'b')), track: 'cafe' })
    const [characters] = await Promise.all([openCafe(pictured.page, true), openCafe(plain.page, false)])
    const inTurns = async (rounds: number, time: (page: Page, round: number) => Promise<number>) => {
      const [measured, against]: [number[], number[]] = [[], []]
      for (let round = 0; round < rounds; round++) {
        measured.push(await time(pictured.page, round))
        against.push(await time(plain.page, round))
      }
      return {
        measured: median(measured),
        against: median(against),
        reference: 'one without pictures',
        unit: 'ms',
      }
    }

    const openings = await inTurns(OPENINGS, timeFirstPage)
    for (const { page } of [pictured, plain])
      await page.evaluate(`(${showWholeMenu})(${MENU_ITEMS}, ${isInSightPainted})`)
    const taps = await inTurns(TAPS, timeTap)
    const menu = `a menu of ${MENU_ITEMS} pictures of ${Math.round(characters / 1000)},000 characters`
    return [
      { name: `the first page of ${menu}, until those in sight are painted`, ...openings, aim: { ratio: 3 } },
      {
        name: 'from the first tap on an item to its painted line, with all of that menu loaded',
        ...taps,
        aim: { value: 50 },
      },
    ]
  } finally {
    rmSync(folder, { recursive: true, force: true })
  }
}

async function openCafe(page: Page, hasPictures: boolean): Promise<number> {
  await employ(page)
  await signIn(page)
  await page.resize(1440, 900)
  return await fillBigMenu(page, hasPictures)
}

/** The reload empties the picture cache. */
async function timeFirstPage(page: Page): Promise<number> {
  await openRoute(page, DEFAULT_ROUTE_ID)
  await page.reload()
  await delay(500)
  await page.evaluate(`(${watchFirstPage})(${isInSightPainted})`)
  await openRoute(page, 'register')
  return await page.evaluate('painted')
}

/** Each tap is on another item, so each has to ask for that item's options. */
async function timeTap(page: Page, round: number): Promise<number> {
  const point = await page.evaluate<Point>(`(${watchTap})(${round * 23}, ${round + 1})`)
  await delay(BETWEEN_TAPS_MS)
  await page.tapAt(point)
  return await page.evaluate('painted')
}

// these functions are serialized and run in the page, so they must not use outer variables

/** Whether there are tiles, and each picture in the window has arrived and shows. */
function isInSightPainted(): boolean {
  const areas = [...document.querySelectorAll('main button > span[aria-hidden]')]
  const waits = (place: Element | null) => {
    if (!place || place.querySelector('img:not(.opacity-0)')) return false
    const { top, bottom } = place.getBoundingClientRect()
    const list = place.closest('.overflow-y-auto')?.getBoundingClientRect()
    return !list || (top < list.bottom && bottom > list.top)
  }
  return areas.length > 0 && !areas.some(area => waits(area.firstElementChild))
}

/** Times from the click on the sidebar. */
function watchFirstPage(isPainted: () => boolean): void {
  const painted = new Promise<number>((resolve, reject) => {
    const watch = ({ timeStamp }: Event) => {
      // a task posted from a frame's callback runs after that frame's layout and paint
      const look = () =>
        isPainted() ? setTimeout(() => resolve(performance.now() - timeStamp)) : requestAnimationFrame(look)
      requestAnimationFrame(look)
    }
    addEventListener('click', watch, { once: true, capture: true })
    setTimeout(() => reject(new Error('The menu never showed')), 30_000)
  })
  Object.assign(globalThis, { painted })
}

/** Presses "Load more" to the end, and scrolls past every picture. */
async function showWholeMenu(count: number, isPainted: () => boolean): Promise<void> {
  const grid = document.querySelector('main .grid')
  if (!grid) throw new Error('There is no menu')
  const deadline = performance.now() + 120_000
  const frame = () => {
    if (performance.now() > deadline) throw new Error('The menu never showed in full')
    return new Promise(resolve => requestAnimationFrame(resolve))
  }
  while (grid.children.length < count) {
    grid.parentElement?.querySelector<HTMLElement>(':scope > button')?.click()
    await frame()
  }
  for (let index = 0; index < count; index += 8) {
    grid.children[index]?.scrollIntoView()
    while (!isPainted()) await frame()
  }
}

/** Brings the tile into sight and returns its middle. Times from the lifting of the finger. */
function watchTap(tileIndex: number, lineCount: number): Point {
  const tile = document.querySelector('main .grid')?.children[tileIndex]
  if (!tile) throw new Error(`There is no tile ${tileIndex}`)
  tile.scrollIntoView({ block: 'center' })
  const painted = new Promise<number>((resolve, reject) => {
    let liftedAt = Number.NaN
    addEventListener('pointerup', event => (liftedAt = event.timeStamp), { once: true, capture: true })
    const lines = new MutationObserver(() => {
      if (document.querySelectorAll('main aside li').length < lineCount) return
      lines.disconnect()
      requestAnimationFrame(() => setTimeout(() => resolve(performance.now() - liftedAt)))
    })
    lines.observe(document.body, { childList: true, subtree: true })
    setTimeout(() => reject(new Error(`The line ${lineCount} never showed`)), 30_000)
  })
  Object.assign(globalThis, { painted })
  const { left, top, width, height } = tile.getBoundingClientRect()
  return { x: left + width / 2, y: top + height / 2 }
}

/*
 * Takes a café's kitchen display through an hour of simulated work and compares the bytes that the
 * page holds after the first minute and after the sixtieth. A replaced clock in the page makes the
 * minutes pass as fast as the display can follow, and it must be installed before the kitchen
 * route is opened. Then `staffKitchen` fills the display and leaves `workFor` behind, which is
 * called once for each stretch of time.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { DOUBLE_TAP_MS, POLL_MS } from '#renderer/restaurant/orders/order-board.ts'
import { orderLabels } from '#renderer/restaurant/orders/order-labels.ts'
import { getShellRoute } from '#renderer/shell/routes.ts'
import { startApplication } from '../window/application.ts'
import { employ, signIn } from '../window/small-shop.ts'
import type { Figure } from './figure.ts'
import { openRoute } from './press-button.ts'

const OPEN_ORDERS = 12
/**
 * With a POLL_MS of 5000 this would be 12, and the hour would serve 720 orders.
 */
const POLLS_A_MINUTE = 60_000 / POLL_MS

/** A busy kitchen: every poll brings an order, and each order is tapped through its statuses. */
export async function measureKitchenMemory(): Promise<Figure> {
  const folder = mkdtempSync(join(tmpdir(), 'kolvenpos-bench-'))
  try {
    await using application = await startApplication({ folder, track: 'cafe' })
    const { page } = application
    await employ(page)
    await signIn(page)
    await page.see(getShellRoute('kitchen').label.ar) // the workspace comes by the real clock
    // Timers that the kitchen page sets from here on land in the quick clock's map. Opened
    // earlier, the page would poll in real time.
    await page.evaluate(`(${installQuickClock})()`)
    await openRoute(page, 'kitchen')
    await page.see(orderLabels.noOrders.ar)
    await page.evaluate(`(${staffKitchen})(${OPEN_ORDERS}, ${POLL_MS}, ${DOUBLE_TAP_MS})`)

    async function kilobytesAfter(minutes: number): Promise<number> {
      await page.evaluate(`workFor(${minutes * POLLS_A_MINUTE})`)
      return (await page.heldBytes()) / 1024
    }
    // The display is already full at this point, so the baseline has the same 12 open orders as
    // the later value.
    const afterAMinute = await kilobytesAfter(1)
    return {
      name: `what a kitchen display holds after an hour, with ${OPEN_ORDERS} orders open and ${60 * POLLS_A_MINUTE} served`,
      measured: await kilobytesAfter(59),
      against: afterAMinute,
      reference: 'after a minute',
      unit: 'KB',
      // 2.5 % is the browser's own and stops growing: its last 150 layout shifts, and what it notes on hot code
      aim: { ratio: 1.04 },
    }
  } finally {
    rmSync(folder, { recursive: true, force: true })
  }
}

// these functions are serialized and run in the page, so they must not use outer variables

declare const quickClock: { advance(ms: number): void; realPause(): Promise<void> }

/** From now on the page's timers fire only when the clock is advanced. */
function installQuickClock(): void {
  const timers = new Map<number, { dueMs: number; everyMs?: number; run: () => void }>()
  const realTimeout = setTimeout.bind(globalThis)
  let nowMs = Date.now()
  let lastId = 1e9 // clear of the ids of real timers
  function add(run: () => void, afterMs = 0, everyMs?: number): number {
    timers.set(++lastId, { dueMs: nowMs + afterMs, everyMs, run })
    return lastId
  }
  const clock: typeof quickClock = {
    advance(ms) {
      nowMs += ms
      // The copy keeps a timer that a callback adds from running within the same advance. An
      // interval runs at most once per call, however far the clock jumps, so the clock has to move
      // in small steps.
      for (const [id, timer] of [...timers]) {
        if (timer.dueMs > nowMs) continue
        if (timer.everyMs) timer.dueMs += timer.everyMs
        else timers.delete(id)
        timer.run()
      }
    },
    // The real timeout, bound before the swap, gives requests and rendering time to finish while
    // the simulated clock stands still.
    realPause: () => new Promise(resolve => realTimeout(resolve, 2)),
  }
  Date.now = () => nowMs
  Object.assign(globalThis, {
    quickClock: clock,
    setTimeout: add,
    setInterval: (run: () => void, everyMs: number) => add(run, everyMs, everyMs),
    clearTimeout: (id: number) => timers.delete(id),
    clearInterval: (id: number) => timers.delete(id),
  })
}

/** Fills the display and defines `workFor(polls)`, which fails unless every arrival and move shows. */
async function staffKitchen(openOrders: number, pollMs: number, doubleTapMs: number): Promise<void> {
  if (!desktopApi) throw new Error('The page has no desktop API')
  const { products, restaurantOrders, sales, units } = desktopApi
  const unitId = (await units.list({}))[0]?.id ?? ''
  const prices = { purchasePrice: 4, sellingPrice: 10 }
  const item = await products.create({ sku: 'LATTE', name: 'سبانش لاتيه', unitId, ...prices })
  const cards = () => [...document.querySelectorAll('main article')]
  const buttonAt = (place: number) => cards()[place]?.querySelector('button')
  let ordered = 0

  async function until(what: string, isShown: () => unknown): Promise<void> {
    // `performance.now` is left real, so the 30 seconds are actual time.
    const deadline = performance.now() + 30_000
    while (!isShown()) {
      if (performance.now() > deadline) throw new Error(`The kitchen display never showed ${what}`)
      await quickClock.realPause()
    }
  }
  async function arrive(waitMs: number): Promise<void> {
    const label = `#${1000 + ++ordered}`
    const lines = ['بدون سكر', 'حليب شوفان', label].map(manualAddition => ({
      productId: item.id,
      quantity: 1,
      unitPrice: 10,
      manualAddition,
    }))
    const { sale } = await sales.complete({
      saleType: 'cash',
      lines,
      payments: [{ method: 'card', amount: 30 }],
    })
    const { id } = await restaurantOrders.create({ orderType: 'takeaway', label })
    await restaurantOrders.linkSale(id, sale.id)
    // The order is stored before the clock moves, so a poll set off by this advance can find it.
    // It is expected as the last card.
    quickClock.advance(waitMs)
    await until(`the order ${label}`, () => cards().at(-1)?.querySelector('h2')?.textContent === label)
  }
  async function moveOn(place: number): Promise<void> {
    // A missing button gives undefined, not null, so this also waits for the button to appear.
    await until('an enabled button', () => buttonAt(place)?.ariaDisabled === null)
    const offered = buttonAt(place)?.textContent
    buttonAt(place)?.click()
    // After the third tap the card leaves and the next order's button takes its place, which
    // counts as a move because its text differs.
    await until('a move', () => buttonAt(place) && buttonAt(place)?.textContent !== offered)
    quickClock.advance(doubleTapMs)
  }

  while (ordered < openOrders) await arrive(pollMs)
  async function workFor(polls: number): Promise<void> {
    for (let poll = 0; poll < polls; poll++) {
      for (let move = 0; move < 3; move++) await moveOn(0)
      // The three moves have already used 3 × doubleTapMs, so the rest makes each round exactly
      // one poll long. With 5000 and 500 it would be 3500.
      await arrive(pollMs - 3 * doubleTapMs)
      if (cards().length !== openOrders) throw new Error('A completed order stayed on the kitchen display')
    }
  }
  Object.assign(globalThis, { workFor })
}

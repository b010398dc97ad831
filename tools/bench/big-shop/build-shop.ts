/*
 * Plays a shop's history through its own requests, on a clock that the recipe moves. Staff,
 * shelves and customers come first, on the day before trading begins, and then the days follow one
 * another. All steps share one clock object and one row of random numbers, so their order shapes
 * the result.
 */
import { type Db, refreshStatistics } from '#main/runtime/index.ts'
import { randomNumbers } from '#main/testing/random-numbers.ts'
import { playShop } from '../../play-shop.ts'
import { addCustomers, employStaff, type RequestsOf } from './people.ts'
import { stockShelves } from './shelves.ts'
import { tradeOneDay } from './trading-day.ts'

interface ShopSize {
  readonly products: number
  readonly customers: number
  readonly days: number
  readonly sales: number
}

/** Plays the shop's past, up to yesterday. */
export async function buildShop(file: string, size: ShopSize): Promise<void> {
  const clock = { time: startOfDay(-size.days - 1) }
  await playShop({ file, now: () => clock.time }, (requestsOf, db) => playPast(requestsOf, db, size, clock))
}

async function playPast(
  requestsOf: RequestsOf,
  db: Db,
  size: ShopSize,
  clock: { time: number },
): Promise<void> {
  // The fixed seed repeats the same draws in each build; only the dates move with today.
  const random = randomNumbers(2026)
  const staff = await employStaff(requestsOf)
  const shelves = await stockShelves(staff.owner, size.products, random)
  const customers = await addCustomers(staff.owner, size.customers)
  // Rounds the running total and not each day's share, so no sale is lost: 10 sales in 3 days
  // become 3, 4 and 3.
  const salesBefore = (day: number) => Math.round((size.sales * day) / size.days)
  for (let day = 0; day < size.days; day++) {
    refreshStatistics(db) // as the start of the application does each morning
    clock.time = startOfDay(day - size.days)
    await tradeOneDay({ staff, shelves, customers, random, clock }, salesBefore(day + 1) - salesBefore(day))
  }
}

/** Local midnight, so many days from today. */
function startOfDay(days: number): number {
  const today = new Date()
  // Date carries days below 1 into earlier months, and counting calendar days stays at midnight
  // when the clocks change.
  return new Date(today.getFullYear(), today.getMonth(), today.getDate() + days).getTime()
}

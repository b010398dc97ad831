/*
 * Plays 31 days of trading that end today, on a clock of its own. Staff, goods, customers and
 * accounting are set up at the midnight before day 1; then each day posts the books, restocks and
 * trades, in that order. Shelves, random generator and clock are shared by all days, so a day
 * starts from what the one before has left.
 */
import { randomNumbers } from '#main/testing/random-numbers.ts'
import { employStaff, type Request } from '../../bench/big-shop/people.ts'
import { tradeOneDay } from '../../bench/big-shop/trading-day.ts'
import { playShop } from '../../play-shop.ts'
import { collectShelfRent, keepBooks } from './office.ts'
import { buyWhatRanLow, stockCornerShop } from './stock.ts'

const DAYS = 31
/** From Sunday on. */
const SALES_A_DAY = [42, 40, 43, 45, 58, 74, 52]
/** From midnight until the shop has closed and counted its cash. */
const DAY_MS = 22.25 * 3_600_000

/** A month of a corner shop. Today is played as well, within the hours that have passed. */
export async function playMonth(file: string): Promise<void> {
  const startedAt = new Date()
  const midnight = (daysAgo: number) =>
    new Date(startedAt.getFullYear(), startedAt.getMonth(), startedAt.getDate() - daysAgo).getTime()
  const today = midnight(0)
  // At 11:07:30 the share is 0.5; from 22:15 on it stays 1.
  const shareOfToday = Math.min(1, (startedAt.getTime() - today) / DAY_MS)
  const clock = { time: midnight(DAYS) }
  // Past days run at full length, but today is squeezed: with a share of 0.5, a sale at 16:00 on
  // the played clock is stamped 08:00.
  const now = () =>
    clock.time < today ? clock.time : today + Math.floor((clock.time - today) * shareOfToday)
  await playShop({ file, now, ownerName: 'نورة السالم' }, async requestsOf => {
    const staff = await employStaff(requestsOf)
    const { owner } = staff
    const random = randomNumbers(31)
    const shelves = await stockCornerShop(owner)
    const customers = await addCustomers(owner)
    await owner('accounting:enable', { openingCash: 3000, openingBank: 38_500 })
    for (let day = 1; day <= DAYS; day++) {
      clock.time = midnight(DAYS - day)
      const usual = SALES_A_DAY[new Date(clock.time).getDay()] ?? 0
      // The last day scales the usual count instead of varying it: 74 at a share of 0.5 gives 37,
      // and early in the morning 12 is the least.
      const sales = day < DAYS ? usual + random(9) - 4 : Math.max(12, Math.round(usual * shareOfToday))
      await keepBooks(owner, day)
      await buyWhatRanLow(owner, shelves, random)
      await tradeOneDay({ staff, shelves, customers, random, clock }, sales)
      // 31 % 7 is 3, so rent comes on days 3, 10, 17, 24 and 31. The last day is thus included,
      // and its drawer stays open.
      if (day % 7 !== DAYS % 7) continue
      const sessionId = await collectShelfRent(owner)
      if (day < DAYS) await owner('cash:close', { sessionId, actualBalance: 545 })
    }
    await owner('accounting:integrity') // posts everything, as the application would have done by now
  })
}

const CUSTOMERS = [
  'أبو خالد',
  'أم عبدالله',
  'فهد الدوسري',
  'مريم الشهري',
  'Layla Haddad',
  'ورشة الأمانة للسيارات',
  'مكتب الرواد العقاري',
  'سعد القحطاني',
]

async function addCustomers(request: Request): Promise<string[]> {
  const ids: string[] = []
  for (const [index, name] of CUSTOMERS.entries())
    ids.push(
      (await request('customers:create', { name, phone: `05012233${10 + index}`, creditLimit: 1500 })).id,
    )
  return ids
}

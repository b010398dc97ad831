import { nowMs } from '#main/runtime/index.ts'
import type { testClock } from './test-clock.ts'
import type { openTestShop } from './test-shop.ts'

/** Closes the shop until a moment in Riyadh (`2027-12-31T23:59`), so that its jobs don't run for days. */
export async function closeUntil(
  { jobs }: Pick<Awaited<ReturnType<typeof openTestShop>>, 'jobs'>,
  clock: ReturnType<typeof testClock>,
  time: string,
): Promise<void> {
  await jobs.stop()
  await clock.advance(Date.parse(`${time}+03:00`) - nowMs())
  jobs.resume()
}

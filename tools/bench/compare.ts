import { type Figure, median } from './figure.ts'

export const ROUNDS = 500
/** Request and baseline alternate in batches, so that a load spike affects both. */
const BATCH = 25

interface Compared {
  /** The highest allowed ratio of request time to baseline time. */
  readonly aim?: number
  /** The longest allowed request time, in place of a ratio. */
  readonly aimMs?: number
  readonly request: (round: number) => unknown
  readonly bare: (round: number) => unknown
  readonly reference?: string
  /** Fewer than the usual, for a request that takes long. */
  readonly rounds?: number
  /** Makes one figure of the rounds' times; the median, unless another is given. */
  readonly summary?: (times: readonly number[]) => number
}

/** Times a request against a baseline (`bare`), usually its raw SQL. */
export async function compare(
  name: string,
  { aim, aimMs, request, bare, reference = 'the bare SQL', summary = median, rounds = ROUNDS }: Compared,
): Promise<Figure> {
  const requests: number[] = []
  const queries: number[] = []
  const batch = Math.min(BATCH, rounds)
  for (let round = 0; round < 2 * rounds; round += batch) {
    requests.push(...(await timesOf(request, round, batch)))
    queries.push(...(await timesOf(bare, round, batch)))
  }
  // discard the first half as JIT warm-up
  return {
    name,
    measured: summary(requests.slice(rounds)),
    against: summary(queries.slice(rounds)),
    reference,
    unit: 'ms',
    ...(aim && { aim: { ratio: aim } }),
    ...(aimMs && { aim: { value: aimMs } }),
  }
}

/** How long each round of the work takes. */
export async function timesOf(
  work: (round: number) => unknown,
  first: number,
  rounds = BATCH,
): Promise<number[]> {
  const times: number[] = []
  for (let round = first; round < first + rounds; round++) {
    const start = performance.now()
    await work(round)
    times.push(performance.now() - start)
  }
  return times
}

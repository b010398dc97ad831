import { type Figure, median } from './figure.ts'

export const ROUNDS = 500

interface Compared {
  /** How many times the bare work a request may take. */
  readonly aim?: number
  readonly request: (round: number) => unknown
  readonly bare: (round: number) => unknown
  readonly reference?: string
}

/** A request beside the bare work of the same answer, mostly its SQL. */
export async function compare(
  name: string,
  { aim, request, bare, reference = 'the bare SQL' }: Compared,
): Promise<Figure> {
  // the first rounds run before the code is compiled
  await timesOf(request)
  await timesOf(bare)
  const requests = await timesOf(round => request(round + ROUNDS))
  const queries = await timesOf(round => bare(round + ROUNDS))
  return {
    name,
    measured: median(requests),
    against: median(queries),
    reference,
    unit: 'ms',
    ...(aim && { aim: { ratio: aim } }),
  }
}

/** How long each round of the work takes. */
async function timesOf(work: (round: number) => unknown): Promise<number[]> {
  const times: number[] = []
  for (let round = 0; round < ROUNDS; round++) {
    const start = performance.now()
    await work(round)
    times.push(performance.now() - start)
  }
  return times
}

import { publicPointOf, randomScalar } from './certificates/curve.ts'

/** The first signature computes the curve's tables, and the first request loads fetch: 60 ms together. */
export function warmUp(): void {
  publicPointOf(randomScalar())
  new Headers()
}

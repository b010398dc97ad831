interface Payment {
  /** Below zero if it went out. */
  readonly cents: number
}

interface Choice<P> {
  readonly payments: readonly P[]
  /** What they leave of the difference. */
  readonly leftCents: number
}

/** The payments that together come closest to what a drawer is over, or short if negative. Each counts whole or not at all. */
export function closestChoice<P extends Payment>(
  payments: readonly P[],
  differenceCents: number,
): readonly P[] {
  let choices: Choice<P>[] = [{ payments: [], leftCents: differenceCents }]
  for (const payment of payments)
    choices = choices.flatMap(choice => [
      choice,
      { payments: [...choice.payments, payment], leftCents: choice.leftCents - payment.cents },
    ])
  return choices.reduce((closest, choice) => (isCloser(choice, closest) ? choice : closest)).payments
}

/** Of two that leave as much, the one that leaves the drawer short: tills lose cash, and seldom find any. */
const isCloser = <P>({ leftCents }: Choice<P>, closest: Choice<P>): boolean =>
  Math.abs(leftCents) < Math.abs(closest.leftCents) || (leftCents < 0 && leftCents === -closest.leftCents)

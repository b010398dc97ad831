export const MAX_LISTED = 200

/** The list of orders: all that somebody still has to do something about, then the newest. Both come newest first. */
export function openFirst<Order extends { readonly kitchenOrderId: string }>(
  awaited: readonly Order[],
  newest: readonly Order[],
): Order[] {
  const ids = new Set(awaited.map(({ kitchenOrderId }) => kitchenOrderId))
  const others = newest.filter(({ kitchenOrderId }) => !ids.has(kitchenOrderId))
  return [...awaited, ...others.slice(0, Math.max(0, MAX_LISTED - awaited.length))]
}

/*
 * Finds, changes, removes and moves the selected cart line, each time from a fresh snapshot of the
 * register store, so that callers outside a render see the present cart.
 */
import type { Label } from '#renderer/ui/language.ts'
import { limitPassedBy } from '../cart/cart-limits.ts'
import type { RegisterCartLine } from '../cart/cart-line.ts'
import { registerStore } from '../cart/register-store.ts'

export function selectedLine(): RegisterCartLine | undefined {
  const { lines, selectedLineId } = registerStore.getState()
  return lines.find(({ key }) => key === selectedLineId)
}

/** Returns the limit that refused the change, if one did. */
export function changeSelectedQuantity(change: (quantity: number) => number): Label | undefined {
  const { lines, setQuantity } = registerStore.getState()
  const line = selectedLine()
  if (!line) return undefined
  const quantity = change(line.quantity)
  // Only an increase is checked, so a line that is over a limit can still be brought down.
  const limit = quantity > line.quantity ? limitPassedBy({ ...line, quantity }, lines) : undefined
  if (!limit) setQuantity(line.key, quantity)
  return limit
}

export function removeSelectedLine(): void {
  const { selectedLineId, removeLine } = registerStore.getState()
  if (selectedLineId) removeLine(selectedLineId)
}

/** Without a selection, either direction takes the last line. */
export function moveSelection(by: 1 | -1): void {
  const { lines, selectedLineId, selectLine } = registerStore.getState()
  const index = lines.findIndex(({ key }) => key === selectedLineId)
  // With three lines and the last one selected, 1 reads index 3, finds nothing and keeps the
  // selection. From the first line, -1 reads index -1, which is undefined too.
  const next = index < 0 ? lines.at(-1) : lines[index + by]
  if (next) selectLine(next.key)
}

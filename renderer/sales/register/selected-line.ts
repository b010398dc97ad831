import type { Label } from '#renderer/ui/language.ts'
import { limitPassedBy } from '../cart/cart-limits.ts'
import { registerStore } from '../cart/register-store.ts'

/** Returns the limit that refused the change, if one did. */
export function changeSelectedQuantity(by: 1 | -1): Label | undefined {
  const { lines, selectedLineId, setQuantity } = registerStore.getState()
  const line = lines.find(({ key }) => key === selectedLineId)
  if (!line) return undefined
  const quantity = line.quantity + by
  const limit = by > 0 ? limitPassedBy({ ...line, quantity }, lines) : undefined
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
  const next = index < 0 ? lines.at(-1) : lines[index + by]
  if (next) selectLine(next.key)
}

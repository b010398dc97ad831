/** Takes up to so many units out of the lines that are meant, from the first to the last, and returns them. */
export function takeUnits<Line extends { quantity: number }>(
  lines: readonly Line[],
  atMost: number,
  isMeant: (line: Line) => boolean,
): Line[] {
  let wanted = atMost
  return lines.flatMap(line => {
    const quantity = isMeant(line) ? Math.min(line.quantity, wanted) : 0
    line.quantity -= quantity
    wanted -= quantity
    return quantity > 0 ? { ...line, quantity } : []
  })
}

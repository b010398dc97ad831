import type { PNG } from 'pngjs'

/** In dots. Paper sizes are rounded, which moves the end of a long receipt by so much; a missing letter is larger. */
const REACH = 4

/** The share of the ink on either page that the other one doesn't have in the same place. */
export function differingInk(one: PNG, other: PNG): number {
  const [inkOfOne, inkOfOther] = [inkOf(one), inkOf(other)]
  const alone = unmatched(inkOfOne, inkOfOther) + unmatched(inkOfOther, inkOfOne)
  return alone / (inkOfOne.dots.length + inkOfOther.dots.length)
}

interface Ink {
  readonly width: number
  readonly isDark: Uint8Array
  readonly dots: readonly number[]
}

function inkOf({ data, width, height }: PNG): Ink {
  const isDark = new Uint8Array(width * height)
  const dots: number[] = []
  for (let dot = 0; dot < isDark.length; dot++)
    if ((data[dot * 4 + 1] ?? 255) < 128) {
      isDark[dot] = 1
      dots.push(dot)
    }
  return { width, isDark, dots }
}

const unmatched = ({ dots, width: ownWidth }: Ink, { isDark, width }: Ink): number =>
  dots.filter(dot => {
    const [x, y] = [dot % ownWidth, Math.floor(dot / ownWidth)]
    for (let row = y - REACH; row <= y + REACH; row++)
      for (let column = x - REACH; column <= x + REACH; column++)
        if (column >= 0 && column < width && isDark[row * width + column]) return false
    return true
  }).length

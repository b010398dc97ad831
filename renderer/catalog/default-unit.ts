import type { SafeUnitSummary } from '#contract/catalog.ts'

const PIECE = { symbols: ['pc', 'pcs', 'ea'], names: ['piece', 'قطعة', 'حبة'] }

/** The unit id for a new product: the piece, else the first active unit, else ''. */
export function defaultUnitId(units: readonly SafeUnitSummary[]): string {
  const inUse = units.filter(unit => unit.isActive)
  const piece = inUse.find(
    ({ symbol, name }) => PIECE.symbols.includes(plain(symbol)) || PIECE.names.includes(plain(name)),
  )
  return (piece ?? inUse[0])?.id ?? ''
}

const plain = (text: string): string => text.trim().toLowerCase()

import { formatMoney } from '#common/format-money.ts'
import type { Cell, ExportColumn } from '#contract/table-export.ts'

/** A cell as the reader sees it. A row may be shorter than its header. */
export const cellText = (cell: Cell | undefined, { kind }: ExportColumn): string =>
  kind === 'money' && typeof cell === 'number' ? formatMoney(cell) : String(cell ?? '')

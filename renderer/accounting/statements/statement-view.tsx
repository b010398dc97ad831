import { formatMoney } from '#common/format-money.ts'
import type { Cell } from '#contract/table-export.ts'
import { Badge } from '#renderer/ui/badge.tsx'
import { classes } from '#renderer/ui/classes.ts'
import { DataTable, DataTableCell, DataTableHead } from '#renderer/ui/data-table.tsx'
import { useT } from '#renderer/ui/language.ts'
import { accounting } from '../accounting-labels.ts'
import type { Sheet, SheetColumn, Statement, StatementRow } from './statement.ts'

/** A statement as on paper: its title with the period, and the sheets below each other in the same columns. */
export function StatementView({ statement }: { readonly statement: Statement }) {
  const { title, subtitle, isBalanced, sheets } = statement
  return (
    <div className="min-h-0 grow overflow-auto">
      {subtitle && (
        <header className="flex flex-wrap items-center gap-x-3 gap-y-1 px-4 pt-3 pb-1">
          <h2 className="text-large font-semibold">{title}</h2>
          <p className="grow text-quiet tabular-nums">{subtitle}</p>
          {isBalanced !== undefined && <BalanceBadge isBalanced={isBalanced} />}
        </header>
      )}
      {sheets.map(sheet => (
        <SheetTable key={sheet.heading ?? ''} sheet={sheet} />
      ))}
    </div>
  )
}

function BalanceBadge({ isBalanced }: { readonly isBalanced: boolean }) {
  const t = useT()
  return (
    <Badge tone={isBalanced ? 'good' : 'warn'}>
      {t(isBalanced ? accounting.balanced : accounting.mustBalance)}
    </Badge>
  )
}

const LOOKS = {
  plain: '',
  total: '*:font-semibold!',
  group: 'bg-surface *:font-semibold!',
  detail: '*:first:ps-8',
  cost: '',
} as const

function SheetTable({ sheet: { heading, columns, rows, footer } }: { readonly sheet: Sheet }) {
  const t = useT()
  const amountCount = columns.filter(({ kind }) => kind === 'money').length
  const row = ({ cells, look }: StatementRow, index: number) => (
    <tr key={index} className={classes('hover:bg-surface', LOOKS[look ?? 'plain'])}>
      {columns.map((column, place) => (
        <SheetCell key={column.label} column={column} cell={cells[place] ?? null} isCost={look === 'cost'} />
      ))}
    </tr>
  )
  return (
    <DataTable minWidth={180 + 108 * amountCount}>
      <thead>
        <tr>
          {columns.map(({ label, kind }, place) => (
            <DataTableHead key={label} kind={kind} className={kind === 'money' ? 'w-36' : undefined}>
              {place === 0 && heading ? <span className="font-semibold text-ink">{heading}</span> : label}
            </DataTableHead>
          ))}
        </tr>
      </thead>
      <tbody>
        {rows.map(row)}
        {rows.length === 0 && !footer && (
          <tr>
            <DataTableCell colSpan={columns.length} className="text-quiet">
              {t(accounting.noRows)}
            </DataTableCell>
          </tr>
        )}
      </tbody>
      {footer && <tfoot>{row({ cells: footer, look: 'total' }, 0)}</tfoot>}
    </DataTable>
  )
}

interface SheetCellProps {
  readonly column: SheetColumn
  readonly cell: Cell
  readonly isCost: boolean
}

function SheetCell({ column: { kind }, cell, isCost }: SheetCellProps) {
  if (kind !== 'money' || typeof cell !== 'number')
    return (
      <DataTableCell>
        <bdi>{cell}</bdi>
      </DataTableCell>
    )
  return (
    <DataTableCell kind="money">
      {isCost ? (
        <>
          ({formatMoney(0 - cell)}
          {/* hangs beyond the column, so that the decimal points stay in line */}
          <span className="absolute">)</span>
        </>
      ) : (
        formatMoney(cell)
      )}
    </DataTableCell>
  )
}

/*
 * Draws one sheet of a statement as a table whose columns decide everything else: their kinds set
 * the widths and their order says which cell of a row goes where. SheetTable lays out head, body
 * and footer, SheetRow pairs the cells of a row with the columns by index, and CellText turns one
 * cell into text or money. The footer passes through SheetRow like any row, so it must follow the
 * same column order.
 */
import { formatMoney } from '#common/format-money.ts'
import type { Cell } from '#contract/table-export.ts'
import { DataTable, DataTableCell, DataTableHead, DataTableTotals } from '#renderer/ui/data-table.tsx'
import { useT } from '#renderer/ui/language.ts'
import { accounting } from '../accounting-labels.ts'
import type { Sheet, SheetColumn, StatementRow } from './statement.ts'

/** More columns of amounts than this stand closer together. */
const MAX_WIDE_AMOUNTS = 3

/**
 * Up to three amounts get the wide layout, so two amounts need 180 + 108 * 2 = 396 and four need
 * 140 + 88 * 4 = 492. Column labels serve as React keys and must differ within a sheet. The text
 * for no rows appears only if there is no footer either.
 */
export function SheetTable({ sheet: { heading, columns, rows, footer } }: { readonly sheet: Sheet }) {
  const t = useT()
  const amountCount = columns.filter(({ kind }) => kind === 'money').length
  const isWide = amountCount <= MAX_WIDE_AMOUNTS
  return (
    <DataTable
      minWidth={isWide ? 180 + 108 * amountCount : 140 + 88 * amountCount}
      className={isWide ? undefined : '[&_:is(td,th):not(:first-child)]:px-2'}
    >
      <thead>
        <tr>
          {columns.map(({ label, kind }, index) => (
            <DataTableHead
              key={label}
              kind={kind}
              className={isWide && kind === 'money' ? 'w-36' : undefined}
            >
              {index === 0 && heading ? <span className="font-semibold text-ink">{heading}</span> : label}
            </DataTableHead>
          ))}
        </tr>
      </thead>
      <tbody>
        {rows.map((row, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the rows of an answer never move
          <SheetRow key={index} row={row} columns={columns} />
        ))}
        {rows.length === 0 && !footer && (
          <tr>
            <DataTableCell colSpan={columns.length} className="text-quiet">
              {t(accounting.noRows)}
            </DataTableCell>
          </tr>
        )}
      </tbody>
      {footer && (
        <DataTableTotals>
          <SheetRow row={{ cells: footer }} columns={columns} />
        </DataTableTotals>
      )}
    </DataTable>
  )
}

/**
 * Classes for the whole table row. A cost has none, because CellText marks it in the amount
 * itself.
 */
const LOOKS = {
  total: '*:font-semibold!',
  group: 'bg-surface *:font-semibold!',
  detail: '*:first:ps-8!',
  cost: undefined,
} as const

interface SheetRowProps {
  readonly row: StatementRow
  readonly columns: readonly SheetColumn[]
}

/**
 * A row shorter than the columns is filled with empty cells, and cells beyond the last column are
 * not shown.
 */
const SheetRow = ({ row: { cells, look }, columns }: SheetRowProps) => (
  <tr className={look && LOOKS[look]}>
    {columns.map(({ label, kind }, index) => (
      <DataTableCell key={label} kind={kind}>
        <CellText cell={cells[index] ?? null} isCost={look === 'cost'} />
      </DataTableCell>
    ))}
  </tr>
)

/**
 * Text and null go out unformatted, even in a cost row, so an empty cost gets no parentheses.
 */
function CellText({ cell, isCost }: { readonly cell: Cell; readonly isCost: boolean }) {
  if (typeof cell !== 'number') return <bdi>{cell}</bdi>
  if (!isCost) return formatMoney(cell)
  // The parentheses stand for the minus, so a cost of -120 reads as 120 in parentheses.
  // Subtracting from 0 keeps a zero cost from becoming -0, which a plain negation would give.
  return (
    <>
      ({formatMoney(0 - cell)}
      {/* without a width, so that the decimal points stay in line */}
      <span className="inline-block w-0">)</span>
    </>
  )
}

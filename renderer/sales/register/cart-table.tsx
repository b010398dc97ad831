/*
 * Renders the cart as a table that scrolls within its card, with hints below it and an empty state
 * while there are no lines. Lines and selection come from the register store, but the amounts
 * arrive from the parent as `totals`, and the two are matched by index. An observer on the
 * scrolling area brings the selected row back into view when the space for it changes.
 */
import { ScanBarcode } from 'lucide-react'
import type { CartTotals } from '#common/cart-totals.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { DataTable, DataTableHead } from '#renderer/ui/data-table.tsx'
import { EmptyState } from '#renderer/ui/empty-state.tsx'
import { useT } from '#renderer/ui/language.ts'
import { Card } from '#renderer/ui/page.tsx'
import { useRegisterStore } from '../cart/use-register-store.ts'
import { CartRow } from './cart-row.tsx'
import { register } from './register-labels.ts'
import './cart-table.css'

/**
 * Labels, not texts: they are translated during render, so they follow a change of language.
 */
const hints = [
  register.keyboardHints,
  register.selectLineHint,
  register.typeQuantityHint,
  register.payByCardHint,
]

interface CartTableProps {
  /**
   * Its `lines` must stand in the same order as the store's, or a row shows another line's amount.
   * A line without an entry shows 0.
   */
  readonly totals: CartTotals
  readonly mayDiscount: boolean
}

/** The cart's lines. It takes the height that the window leaves, and only its rows scroll. */
export function CartTable({ totals, mayDiscount }: CartTableProps) {
  const t = useT()
  const lines = useRegisterStore(cart => cart.lines)
  // While nothing is selected, the last line takes over as the tab stop: of A, B and C, only the
  // fields of C are reached with Tab. Once A is selected, only those of A are.
  const selectedLineId = useRegisterStore(cart => cart.selectedLineId)
  return (
    <Card className="@container flex min-h-44 grow flex-col overflow-hidden contain-strict">
      <div
        ref={keepSelectionInSight}
        tabIndex={-1}
        className="flex min-h-0 grow scroll-pt-11 flex-col overflow-auto outline-none"
      >
        <DataTable minWidth={520} className="cart-table">
          <thead>
            <tr>
              <DataTableHead className="cart-sku">{t(common.sku)}</DataTableHead>
              <DataTableHead>{t(common.product)}</DataTableHead>
              <DataTableHead kind="center">{t(common.qty)}</DataTableHead>
              <DataTableHead kind="money">{t(common.price)}</DataTableHead>
              <DataTableHead kind="money">{t(common.discount)}</DataTableHead>
              <DataTableHead kind="money">{t(common.total)}</DataTableHead>
              <DataTableHead>
                <span className="sr-only">{t(common.actions)}</span>
              </DataTableHead>
            </tr>
          </thead>
          <tbody>
            {lines.map((line, index) => (
              <CartRow
                key={line.key}
                line={line}
                totalCents={totals.lines[index]?.lineTotalCents ?? 0}
                isSelected={line.key === selectedLineId}
                isTabStop={line.key === (selectedLineId ?? lines.at(-1)?.key)}
                mayDiscount={mayDiscount}
              />
            ))}
          </tbody>
        </DataTable>
        {lines.length === 0 && <EmptyState icon={<ScanBarcode />} title={t(register.waitingForInput)} />}
      </div>
      <p className="shrink-0 border-t px-3.5 py-1.5 text-tiny text-quiet">{hints.map(t).join(' · ')}</p>
    </Card>
  )
}

/** A warning above the cart shrinks the rows' area, which could hide the line just scanned. */
function keepSelectionInSight(rows: HTMLDivElement) {
  // `CartRow` sets `aria-current` only on the selected row, so the query finds that one, or
  // nothing when there is no selection. The observer also reports once when it starts observing,
  // not only on later changes.
  const size = new ResizeObserver(() =>
    rows.querySelector('[aria-current]')?.scrollIntoView({ block: 'nearest' }),
  )
  size.observe(rows)
  // React calls this when the element goes away. The function stands outside the component so that
  // it stays the same between renders; a new one each time would make React disconnect and observe
  // again.
  return () => size.disconnect()
}

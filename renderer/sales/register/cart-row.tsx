/*
 * Renders one cart line as a table row, with a field for the quantity, one for the discount where
 * that is allowed, and a button that removes the line. The row shows what its props say and writes
 * through the register store's actions, so an edit comes back as a new `line`. A click beside the
 * fields and the button selects the line; the selected row scrolls into view, and its quantity
 * field carries the shared id.
 */
import { X } from 'lucide-react'
import { type MouseEvent, memo, useLayoutEffect, useRef } from 'react'
import { fromCents } from '#common/decimal.ts'
import { formatMoney } from '#common/format-money.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { CutText } from '#renderer/ui/cut-text.tsx'
import { DataTableCell } from '#renderer/ui/data-table.tsx'
import { useT } from '#renderer/ui/language.ts'
import { limitPassedBy } from '../cart/cart-limits.ts'
import type { RegisterCartLine } from '../cart/cart-line.ts'
import { totalsOf } from '../cart/cart-pricing.ts'
import { registerStore } from '../cart/register-store.ts'
import { DiscountField, QuantityField } from './cart-fields.tsx'
import { focusBarcode, QUANTITY_FIELD_ID } from './register-fields.ts'
import { register } from './register-labels.ts'

interface CartRowProps {
  readonly line: RegisterCartLine
  /** After the line's discount and its share of the sale's. */
  readonly totalCents: number
  readonly isSelected: boolean
  /** Tab visits only one line, so that a long cart doesn't stand between barcode and summary. */
  readonly isTabStop: boolean
  /**
   * Without it the discount is plain text. With it, the field's limit is the line's total with the
   * discount set to 0, so a discount already given doesn't lower the limit: goods for 23 with 5
   * off still accept up to 23.
   */
  readonly mayDiscount: boolean
}

/** Memoized: a scan renders the one or two rows that it changes, however long the cart. */
export const CartRow = memo(function CartRow(props: CartRowProps) {
  const t = useT()
  const { line, totalCents, isSelected, isTabStop, mayDiscount } = props
  const row = useRef<HTMLTableRowElement>(null)
  const { key, sku, name, quantity } = line
  // Taken from the store without subscribing, so that a change elsewhere in the cart doesn't
  // render this row. The limit check reads the other lines in the same way, at the moment of
  // typing.
  const { selectLine, setQuantity, setLineDiscount, removeLine } = registerStore.getState()
  // biome-ignore lint/correctness/useExhaustiveDependencies: a second scan shows its line again
  useLayoutEffect(() => {
    // A repeated scan raises the quantity while `isSelected` stays true, which is why both are
    // dependencies. With 'nearest' a row that is already in full view doesn't move.
    if (isSelected) row.current?.scrollIntoView({ block: 'nearest' })
  }, [isSelected, quantity])

  const select = ({ target }: MouseEvent) => {
    // A click on the remove button bubbles up to the row after its line is gone, and would select
    // a key that no longer exists. `closest` also covers a click on the icon inside the button.
    if (target instanceof Element && !target.closest('input, button')) selectLine(key)
  }
  // With -1 a field is skipped by Tab but can still be clicked into.
  const tabIndex = isTabStop ? 0 : -1
  return (
    <tr ref={row} aria-current={isSelected || undefined} className="cart-row" onClick={select}>
      <DataTableCell className="cart-sku font-mono text-small text-quiet">
        <CutText>{sku}</CutText>
      </DataTableCell>
      <DataTableCell className="font-medium">
        <CutText>{name}</CutText>
        <span className="cart-sku-below truncate font-mono text-tiny font-normal text-quiet">
          <bdi>{sku}</bdi>
        </span>
      </DataTableCell>
      <DataTableCell kind="center">
        <QuantityField
          id={isSelected ? QUANTITY_FIELD_ID : undefined}
          aria-label={`${t(common.qty)}: ${name}`}
          tabIndex={tabIndex}
          className="text-center font-semibold tabular-nums"
          value={quantity}
          refusalOf={quantity => limitPassedBy({ ...line, quantity }, registerStore.getState().lines)}
          onValueChange={quantity => setQuantity(key, quantity)}
        />
      </DataTableCell>
      <DataTableCell kind="numeric">{formatMoney(line.unitPrice)}</DataTableCell>
      {mayDiscount ? (
        <DataTableCell className="cart-discount">
          <DiscountField
            aria-label={`${t(common.discount)}: ${name}`}
            tabIndex={tabIndex}
            value={line.discount}
            price={fromCents(totalsOf([{ ...line, discount: 0 }], 0).totalCents)}
            onValueChange={discount => setLineDiscount(key, discount)}
          />
        </DataTableCell>
      ) : (
        <DataTableCell kind="numeric">{formatMoney(line.discount)}</DataTableCell>
      )}
      <DataTableCell kind="money">{formatMoney(fromCents(totalCents))}</DataTableCell>
      <DataTableCell className="cart-remove">
        <button
          type="button"
          tabIndex={-1}
          aria-label={`${t(register.removeLine)}: ${name}`}
          className="flex size-8 items-center justify-center rounded-small text-quiet hover:bg-bad-soft hover:text-bad"
          onClick={() => {
            removeLine(key)
            // The focused button disappears with its row, which would leave the focus on no field;
            // the next scan has to land in the barcode field.
            focusBarcode()
          }}
        >
          <X className="size-4" aria-hidden />
        </button>
      </DataTableCell>
    </tr>
  )
})

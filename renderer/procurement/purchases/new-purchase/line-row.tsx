/*
 * Draws one product of the invoice: name, quantity, price and amount, and below them recovery,
 * dates and batch number. It keeps no state; an edit goes up as a partial line together with the
 * product's id, and comes back as a new `line`. That id also makes up the ids of the inputs, by
 * which a fault finds its field. Whether an entry is marked is decided by the predicates of the
 * fault list, so the marks and the notice can't disagree about a quantity, price or expiry date.
 */
import { Trash2 } from 'lucide-react'
import { memo } from 'react'
import { formatMoney } from '#common/format-money.ts'
import { resolveProductDisplayName } from '#common/product-display-name.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { DayField } from '#renderer/ui/day-field.tsx'
import { parseDecimalInput } from '#renderer/ui/decimal-text.ts'
import { Field } from '#renderer/ui/field.tsx'
import { enterGoesOn } from '#renderer/ui/field-focus.ts'
import { FormLineGrid } from '#renderer/ui/form-line-grid.tsx'
import { IconButton } from '#renderer/ui/icon-button.tsx'
import { Input } from '#renderer/ui/input.tsx'
import { useDirection, useT } from '#renderer/ui/language.ts'
import { MoneyInput } from '#renderer/ui/money-input.tsx'
import { isAmount, isQuantity, lacksExpiry, lacksPrice } from './draft-faults.ts'
import { fieldId, lineFieldId } from './field-ids.ts'
import { newPurchase } from './new-purchase-labels.ts'
import { type DraftLine, quantityOf } from './purchase-draft.ts'
import { RecoveryFields } from './recovery-fields.tsx'
import './line-row.css'

/**
 * One width for each child of the row's first grid, in their order: name, quantity, price, amount
 * and the button that removes the line.
 */
export const LINE_COLUMNS = 'minmax(0, 1fr) 80px 120px 120px 32px'

/** Enter stops at what this line needs, and then goes back to the search for the next one. */
const goOn = enterGoesOn('[data-stop=true]', fieldId('search'))

/**
 * The memo compares these by identity, so an unchanged line has to remain the same object, and
 * both callbacks the same functions.
 */
interface LineRowProps {
  readonly line: DraftLine
  /**
   * Only shown. Edits go by the product's id, so they stay right when a line above is removed.
   */
  readonly number: number
  /**
   * Comes from the totals, since a line alone doesn't tell; the recovery fields need it.
   */
  readonly isTaxed: boolean
  /** Marks what is still to be entered; a wrong entry is always marked. */
  readonly marksMissing: boolean
  /**
   * Takes the id as an argument, so one function can serve all rows instead of a new one for each.
   */
  readonly onEdit: (productId: string, edit: Partial<DraftLine>) => void
  readonly onRemove: (productId: string) => void
}

/** Memoized: an invoice may have 500 lines, and a keystroke changes one. */
export const LineRow = memo(function LineRow(props: LineRowProps) {
  const { line, number, isTaxed, marksMissing, onEdit, onRemove } = props
  const { product } = line
  const t = useT()
  const name = resolveProductDisplayName(product, useDirection())
  // Binds the product's id, so the fields below pass only what changes. The parameter of the same
  // name is that change.
  const edit = (edit: Partial<DraftLine>) => onEdit(product.id, edit)
  // An empty price has to be ruled out as well, since it counts as a valid amount and would show a
  // total of 0. Half a unit or a missing price shows a dash.
  const isPriced = isQuantity(line) && isAmount(line.unitPrice) && !lacksPrice(line)
  // Enter is heard here for all fields of the row. Quantity and price are always stops; dates and
  // batch number are stops only if the product tracks its expiry, as `data-stop` is otherwise
  // "false" and doesn't match the selector. Leaving the quantity rewrites it as the number that
  // `quantityOf` reads, so the field shows what is calculated with. The amount is quantity times
  // price, before any discount or tax of the invoice. Where a value ends in `|| undefined`, the
  // attribute is left out instead of being set to false or empty.
  return (
    <li onKeyDown={goOn} className="purchase-line px-3 py-2 focus-within:bg-surface">
      <FormLineGrid columns={LINE_COLUMNS}>
        <p className="flex items-baseline gap-2">
          <span className="min-w-5 shrink-0 text-small text-quiet tabular-nums">{number}</span>
          <bdi className="min-w-0 font-semibold wrap-anywhere">{name}</bdi>
          <bdi className="max-w-32 shrink-0 truncate font-mono text-tiny text-quiet">{product.sku}</bdi>
        </p>
        <Input
          id={lineFieldId(product.id, 'quantity')}
          data-stop
          autoComplete="off"
          type="number"
          inputMode="numeric"
          className="text-right"
          aria-label={t(common.qty)}
          aria-invalid={!isQuantity(line) || undefined}
          value={line.quantity}
          onChange={event => edit({ quantity: event.target.value })}
          onFocus={event => event.target.select()}
          onBlur={() => edit({ quantity: String(quantityOf(line)) })}
        />
        <MoneyInput
          id={lineFieldId(product.id, 'unitPrice')}
          data-stop
          aria-label={t(common.price)}
          aria-invalid={!isAmount(line.unitPrice) || (marksMissing && lacksPrice(line)) || undefined}
          value={line.unitPrice}
          onValueChange={unitPrice => edit({ unitPrice })}
          // left empty, the field would become 0
          onBlur={({ target }) => target.value || edit({ unitPrice: '' })}
        />
        <bdi className="text-right font-medium tabular-nums wrap-anywhere">
          {isPriced ? formatMoney(quantityOf(line) * parseDecimalInput(line.unitPrice)) : '—'}
        </bdi>
        <IconButton
          className="size-8!"
          label={t(newPurchase.removeLine)}
          onClick={() => onRemove(product.id)}
        >
          <Trash2 />
        </IconButton>
      </FormLineGrid>
      <FormLineGrid
        columns="minmax(18rem, 2fr) 4.5rem repeat(3, minmax(9rem, 1fr))"
        className="purchase-line-details"
      >
        <RecoveryFields line={line} isTaxed={isTaxed} marksMissing={marksMissing} onEdit={edit} />
        <DayField
          id={lineFieldId(product.id, 'producedAt')}
          data-stop={product.trackExpiry}
          kind="past"
          label={t(newPurchase.producedAt)}
          value={line.producedAt}
          onValueChange={producedAt => edit({ producedAt })}
        />
        <DayField
          id={lineFieldId(product.id, 'expiresAt')}
          data-stop={product.trackExpiry}
          kind="deadline"
          label={t(newPurchase.expiresAt)}
          isRequired={product.trackExpiry}
          aria-invalid={(marksMissing && lacksExpiry(line)) || undefined}
          min={line.producedAt || undefined}
          value={line.expiresAt}
          onValueChange={expiresAt => edit({ expiresAt })}
        />
        <Field label={t(newPurchase.batchNumber)}>
          {control => (
            <Input
              {...control}
              data-stop={product.trackExpiry}
              data-keeps-scan
              dir="ltr"
              autoComplete="off"
              maxLength={60}
              className="rtl:text-right"
              value={line.batchNumber}
              onChange={event => edit({ batchNumber: event.target.value })}
            />
          )}
        </Field>
      </FormLineGrid>
    </li>
  )
})

/*
 * One dialog for four stock actions, which differ in their fields and starting values. Only what
 * the user enters is stored; the form is worked out on each render from blanks, values of the
 * chosen product and those entries, in rising order of precedence. The products offered are just
 * those of the loaded stock list, so a hint sends the user to the stock tab when that list is
 * filtered or has further pages.
 */
import { useState } from 'react'
import type { InventoryListResult, SafeStockItemSummary } from '#contract/inventory.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { Field } from '#renderer/ui/field.tsx'
import { FormDialog } from '#renderer/ui/form-dialog.tsx'
import { NumberField, TextField } from '#renderer/ui/form-fields.tsx'
import { useT } from '#renderer/ui/language.ts'
import { Select } from '#renderer/ui/select.tsx'
import type { Requested } from '#renderer/ui/use-request.ts'
import { inventory } from './inventory-labels.ts'
import { ReceiptFields } from './receipt-fields.tsx'
import { type ActionMode, modeTitles, type StockActionForm, sendStockAction } from './stock-action.ts'

/**
 * Starting values that don't depend on the product or the action. The write-off type begins as
 * damage.
 */
const BLANK = { producedAt: '', expiresAt: '', batchNumber: '', type: 'damage', notes: '' } as const

interface StockActionDialogProps {
  readonly mode: ActionMode
  /** The row that the dialog was opened for. */
  readonly product: SafeStockItemSummary | undefined
  /** The stock tab's list, whose products are offered. */
  readonly stock: Requested<InventoryListResult>
  /** Whether that list is searched or filtered. */
  readonly isFiltered: boolean
  /**
   * Called after a successful send and also as the dialog's `closeAndReload`, so it must both
   * close the dialog and load the stock again.
   */
  readonly onCompleted: () => void
  readonly onClose: () => void
}

/** Receives, issues, adjusts or writes off the stock of one product. */
export function StockActionDialog(props: StockActionDialogProps) {
  const { mode, product, stock, isFiltered, onCompleted, onClose } = props
  const t = useT()
  const { items = [], total = 0 } = stock.value ?? {}
  const [entries, setEntries] = useState<Partial<StockActionForm>>({})
  // Merges into the entries of the current render, so fields that change together belong in one
  // call.
  const enter = (more: Partial<StockActionForm>) => setEntries({ ...entries, ...more })
  // The user's choice comes first, then the row the dialog was opened from, then the first listed
  // product. An empty list gives an empty id.
  const productId = entries.productId ?? (product ?? items[0])?.productId ?? ''
  // Undefined when the product is no longer in the list, for instance after a reload. Submitting
  // is then blocked, as the balance on screen would be unknown.
  const chosen = items.find(item => item.productId === productId)
  // An adjustment sets a new balance, so it starts from the present one: with 12 on hand the field
  // shows 12, and choosing a product with 7 turns it to 7. Once 10 is typed, it stays 10 for
  // either. The other actions start from 1. The cost is filled in only when the dialog was opened
  // from a row.
  const isAdjusting = mode === 'adjust'
  // what nobody has typed follows the chosen product, so that none gets the balance or the cost of another
  const form: StockActionForm = {
    ...BLANK,
    productId,
    quantity: isAdjusting ? String(chosen?.quantityOnHand ?? '') : '1',
    unitCost: product && chosen ? String(chosen.purchasePrice) : '',
    ...entries,
  }
  // The invisible characters around the balance in the hint isolate it as left-to-right text, so
  // that Arabic beside it can't reorder the digits or a minus sign.
  return (
    <FormDialog
      title={t(modeTitles[mode])}
      submitLabel={t(common.confirm)}
      canSubmit={chosen !== undefined && !stock.isBusy && !stock.error}
      about={`stock ${mode}`}
      send={key => sendStockAction(mode, form, key)}
      onSent={onCompleted}
      onClose={onClose}
      closeAndReload={onCompleted}
    >
      {stock.error && <Alert>{stock.error}</Alert>}
      <Field
        label={t(common.product)}
        hint={isFiltered || total > items.length ? t(inventory.onlyListedProducts) : undefined}
      >
        {control => (
          <Select
            {...control}
            placeholder={t(inventory.selectProduct)}
            options={items.map(item => ({ value: item.productId, text: `${item.sku} · ${item.name}` }))}
            value={chosen?.productId ?? ''}
            onValueChange={productId => enter({ productId })}
          />
        )}
      </Field>
      <div className="grid grid-cols-2 gap-4">
        <NumberField
          label={t(isAdjusting ? inventory.newOnHandQuantity : common.quantity)}
          hint={chosen && `${t(inventory.onHand)}: \u2066${chosen.quantityOnHand}\u2069`}
          error={undefined}
          value={form.quantity}
          onValueChange={quantity => enter({ quantity })}
        />
        {mode === 'receive' && (
          <ReceiptFields form={form} needsExpiry={chosen?.trackExpiry === true} onChange={enter} />
        )}
        {mode === 'writeoff' && (
          <Field label={t(inventory.writeOffType)}>
            {control => (
              <Select
                {...control}
                options={[
                  { value: 'damage', text: t(inventory.writeOffDamaged) },
                  { value: 'expiry', text: t(inventory.writeOffExpired) },
                ]}
                value={form.type}
                onValueChange={type => enter({ type })}
              />
            )}
          </Field>
        )}
        <div className="odd:col-span-2">
          <TextField
            label={t(common.notes)}
            maxLength={isAdjusting ? 200 : 500}
            value={form.notes}
            onValueChange={notes => enter({ notes })}
          />
        </div>
      </div>
    </FormDialog>
  )
}

/*
 * Edits a supply's name, unit, purchase price and alert level, or creates a new supply from them.
 * The entries stay text while the dialog is open; `supplyRequest` checks and converts them on
 * saving. For an existing supply, the stored record is read again just before, so the request
 * builds on its present state and not on the row that was clicked.
 */
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { builtInName } from '#common/built-in-names.ts'
import { toAsciiDigits } from '#common/unicode-text.ts'
import type { SafeUnitSummary } from '#contract/catalog.ts'
import type { SafeProductSummary } from '#contract/products.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { Field } from '#renderer/ui/field.tsx'
import { FormDialog } from '#renderer/ui/form-dialog.tsx'
import { Input } from '#renderer/ui/input.tsx'
import { useT } from '#renderer/ui/language.ts'
import { LocaleTextInput } from '#renderer/ui/locale-text-input.tsx'
import { MoneyInput } from '#renderer/ui/money-input.tsx'
import { Select } from '#renderer/ui/select.tsx'
import { useSent } from '#renderer/ui/use-sent.ts'
import { supplies } from './supply-labels.ts'
import { type SupplyForm, supplyForm, supplyRequest } from './supply-request.ts'

interface SupplyDialogProps {
  /** Absent for a new supply. */
  readonly supply?: SafeProductSummary
  /**
   * The first one is preselected for a new supply.
   */
  readonly units: readonly SafeUnitSummary[]
  readonly onSaved: () => void
  /**
   * Called while no form has been sent yet; after that, closing calls `onSaved`, so that the list
   * is loaded again.
   */
  readonly onClose: () => void
}

export function SupplyDialog({ supply, units, onSaved, onClose }: SupplyDialogProps) {
  const t = useT()
  // Computed once, on mounting. Later props do not reset what was typed, so another supply needs a
  // newly mounted dialog.
  const [form, setForm] = useState(() => supplyForm(supply, units))
  // The forms sent so far from this dialog. They go into the next request's comparison, and having
  // one changes what closing does.
  const { sent, sending } = useSent<SupplyForm>()
  // Merges into the latest form and not the rendered one, so two changes before the next render
  // both survive.
  const change = (changes: Partial<SupplyForm>) => setForm(form => ({ ...form, ...changes }))

  async function send() {
    // A new supply has nothing to read, so `stored` stays undefined and the request becomes a
    // create.
    const stored = supply && (await ipcClient.products.get(supply.id))
    // An invalid form throws here, before any write has started, and `send` rejects with the
    // refusal.
    const request = supplyRequest(form, supply, stored, sent)
    const { update, create } = ipcClient.products
    // The request's own shape picks the call: an update carries `productId`, a create does not.
    return sending(form, 'productId' in request ? update(request) : create(request))
  }

  return (
    <FormDialog
      title={t(supply ? supplies.editSupply : supplies.newSupply)}
      submitLabel={t(common.save)}
      busyLabel={t(supplies.saving)}
      send={send}
      onSent={onSaved}
      onClose={sent.length > 0 ? onSaved : onClose}
    >
      <div className="thumb-sized grid grid-cols-2 gap-4">
        <Field label={t(supplies.name)} isRequired className="col-span-2">
          {control => (
            <LocaleTextInput
              {...control}
              placeholder={t(supplies.nameHint)}
              autoComplete="off"
              value={form.name}
              onChange={event => change({ name: event.target.value })}
            />
          )}
        </Field>
        <Field label={t(common.unit)} isRequired className="col-span-2">
          {control => (
            <Select
              {...control}
              options={units.map(unit => {
                // A unit named Piece with the symbol pc reads "Piece (pc)"; without a symbol, the
                // name stands alone.
                const name = builtInName(unit.name, t)
                return { value: unit.id, text: unit.symbol ? `${name} (${unit.symbol})` : name }
              })}
              value={form.unitId}
              onValueChange={unitId => change({ unitId })}
            />
          )}
        </Field>
        <Field label={t(supplies.purchasePrice)}>
          {control => (
            <MoneyInput
              {...control}
              alignEnd={false}
              value={form.purchasePrice}
              onValueChange={purchasePrice => change({ purchasePrice })}
            />
          )}
        </Field>
        <Field label={t(supplies.alertWhenAt)}>
          {control => (
            <Input
              {...control}
              inputMode="numeric"
              autoComplete="off"
              value={form.alertLevel}
              onChange={event => change({ alertLevel: toAsciiDigits(event.target.value).replace(/\D/g, '') })}
              // typing replaces the proposed number: 15 in front of a 0 would give 150
              onFocus={event => event.target.select()}
            />
          )}
        </Field>
      </div>
    </FormDialog>
  )
}

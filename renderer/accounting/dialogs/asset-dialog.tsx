/*
 * Records a fixed asset from typed texts and a purchase day. `typed` holds what the user entered,
 * and `form` is derived from it on each render, with the funding forced to `opening` when the day
 * lies before the books began. The fields, the check and the request read `form`, while edits are
 * written to `typed`. Moving the day forward again therefore brings back the funding chosen
 * earlier.
 */
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { DayField } from '#renderer/ui/day-field.tsx'
import { Field } from '#renderer/ui/field.tsx'
import { enterGoesOn, FIELDS } from '#renderer/ui/field-focus.ts'
import { FormDialog } from '#renderer/ui/form-dialog.tsx'
import { AmountField, NumberField, TextField } from '#renderer/ui/form-fields.tsx'
import { useT } from '#renderer/ui/language.ts'
import { Select } from '#renderer/ui/select.tsx'
import { accounting } from '../accounting-labels.ts'
import {
  type AssetForm,
  assetRequest,
  BLANK_ASSET,
  isAssetComplete,
  isOwnedBefore,
  isUsefulLife,
} from './asset-request.ts'
import { dialogLabels } from './dialog-labels.ts'
import { chosenDay, useFormDay } from './form-day.ts'

interface AssetDialogProps {
  readonly open: boolean
  /** When the books began. */
  readonly startedAt: string | null
  readonly onClose: () => void
  readonly onSaved: () => void
}

/** Records a fixed asset. The next one starts with the same terms. */
export function AssetDialog({ open, startedAt, onClose, onSaved }: AssetDialogProps) {
  const t = useT()
  const [typed, setTyped] = useState(BLANK_ASSET)
  const [day, setDay] = useFormDay(open)
  // Stands after the hooks, which must run on each render; this is also how the terms of the last
  // asset outlast a closed dialog.
  if (!open) return null
  // For books begun on 10 April, 9 April is owned before and 10 April is not. Without a start, no
  // day is.
  const isOld = isOwnedBefore(day, startedAt)
  // With this funding the VAT field is disabled and `assetRequest` sends a VAT of 0, whatever was
  // typed there. The typed VAT itself is kept.
  const form: AssetForm = isOld ? { ...typed, fundedFrom: 'opening' } : typed
  // Spreads `typed` and not `form`: otherwise the next keystroke would store the forced `opening`,
  // and it would remain after the day had been corrected.
  const edit = (change: Partial<AssetForm>) => setTyped({ ...typed, ...change })
  // Serves both a successful save and `closeAndReload`. Only the name and the cost are emptied;
  // salvage, VAT, life and funding stay for the next asset. The empty name also makes the form
  // incomplete, so the same asset is not ready to be sent once more.
  const finish = () => {
    edit({ name: '', cost: '' })
    onSaved()
  }
  // `isAssetComplete` looks at the form alone and not at the day, which `chosenDay` handles when
  // sending. As `send` is async, anything thrown while the request is being built becomes a
  // rejected promise.
  return (
    <FormDialog
      title={t(accounting.newAsset)}
      submitLabel={t(common.save)}
      canSubmit={isAssetComplete(form)}
      about="new asset"
      send={async key => ipcClient.accounting.createAsset(assetRequest(form, chosenDay(day)), key)}
      onSent={finish}
      onClose={onClose}
      closeAndReload={finish}
    >
      {/* biome-ignore lint/a11y/noStaticElementInteractions: it hears the keys of its fields */}
      <div className="grid grid-cols-2 gap-4 *:first:col-span-2" onKeyDown={enterGoesOn(FIELDS)}>
        <TextField
          label={t(common.name)}
          maxLength={120}
          value={form.name}
          onValueChange={name => edit({ name })}
        />
        <AmountField label={t(common.cost)} value={form.cost} onValueChange={cost => edit({ cost })} />
        <AmountField
          label={t(accounting.assetSalvage)}
          value={form.salvage}
          onValueChange={salvage => edit({ salvage })}
        />
        <fieldset disabled={form.fundedFrom === 'opening'}>
          <AmountField label={t(accounting.vat)} value={form.vat} onValueChange={vat => edit({ vat })} />
        </fieldset>
        <NumberField
          label={t(accounting.assetLife)}
          error={isUsefulLife(form.usefulLifeMonths) ? undefined : t(dialogLabels.lifeInvalid)}
          value={form.usefulLifeMonths}
          onValueChange={usefulLifeMonths => edit({ usefulLifeMonths })}
        />
        <DayField kind="past" label={t(accounting.assetDate)} value={day} onValueChange={setDay} />
        <Field label={t(accounting.assetFunding)} hint={isOld ? t(dialogLabels.ownedBefore) : undefined}>
          {control => (
            <Select
              {...control}
              options={[
                { value: 'cash', text: t(accounting.fundCash), disabled: isOld },
                { value: 'bank', text: t(accounting.fundBank), disabled: isOld },
                { value: 'opening', text: t(accounting.fundOpening) },
              ]}
              value={form.fundedFrom}
              onValueChange={fundedFrom => edit({ fundedFrom })}
            />
          )}
        </Field>
      </div>
    </FormDialog>
  )
}

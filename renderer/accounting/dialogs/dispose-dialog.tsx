/*
 * Asks for the proceeds, the day and the place of payment, and sends the disposal of one asset.
 * The asset given by the parent both opens the dialog and supplies the id, so there is no separate
 * open flag to keep in step. The entries live in this component and are not reset after sending,
 * which is why the next asset starts with them.
 */
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { DisposeAssetInput } from '#contract/accounting-assets.ts'
import type { AssetSummary } from '#contract/accounting-results.ts'
import { typedAmount } from '#renderer/ui/amount-limit.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { DayField } from '#renderer/ui/day-field.tsx'
import { Field } from '#renderer/ui/field.tsx'
import { FormDialog } from '#renderer/ui/form-dialog.tsx'
import { AmountField } from '#renderer/ui/form-fields.tsx'
import { useT } from '#renderer/ui/language.ts'
import { Select } from '#renderer/ui/select.tsx'
import { accounting } from '../accounting-labels.ts'
import { chosenDay, useFormDay } from './form-day.ts'

interface DisposeDialogProps {
  /** The dialog is open while there is one. */
  readonly asset: AssetSummary | undefined
  readonly onClose: () => void
  readonly onSaved: () => void
}

/** Sells or scraps an asset. The next disposal starts with the same entries. */
export function DisposeDialog({ asset, onClose, onSaved }: DisposeDialogProps) {
  const t = useT()
  // Kept as text so that a half-typed amount can stand in the field. It starts at zero, which
  // suits an asset scrapped without proceeds.
  const [proceedsText, setProceedsText] = useState('0')
  const [receivedIn, setReceivedIn] = useState<DisposeAssetInput['receivedIn']>('cash')
  // A hook, so it has to run before the early return, even when there is no asset.
  const [day, setDay] = useFormDay(asset !== undefined)
  if (!asset) return null
  // Undefined for text that is no acceptable amount, which blocks sending. `canSubmit` compares
  // with undefined instead of testing for truth, because 0 is a valid amount.
  const proceeds = typedAmount(proceedsText)
  // Takes the proceeds as a plain number; the `?? 0` at the call satisfies that type, as
  // `canSubmit` is false while they are undefined. Being async, it turns an error thrown by
  // `chosenDay` into a rejected promise.
  const dispose = async (proceeds: number, key: string) =>
    ipcClient.accounting.disposeAsset({ assetId: asset.id, proceeds, receivedIn, date: chosenDay(day) }, key)
  // `onSaved` also serves as `closeAndReload`: no field has to be emptied first, unlike in the
  // dialog for a new asset.
  return (
    <FormDialog
      title={`${t(accounting.disposeTitle)} — ${asset.name}`}
      description={t(accounting.disposeWarning)}
      submitLabel={t(accounting.dispose)}
      canSubmit={proceeds !== undefined}
      about={`disposal ${asset.id}`}
      send={key => dispose(proceeds ?? 0, key)}
      onSent={onSaved}
      onClose={onClose}
      closeAndReload={onSaved}
    >
      <div className="grid grid-cols-2 gap-4 *:last:col-span-2">
        <AmountField label={t(accounting.proceeds)} value={proceedsText} onValueChange={setProceedsText} />
        <DayField kind="past" label={t(common.date)} value={day} onValueChange={setDay} />
        <Field label={t(accounting.receivedIn)}>
          {control => (
            <Select
              {...control}
              options={[
                { value: 'cash', text: t(accounting.fundCash) },
                { value: 'bank', text: t(accounting.fundBank) },
              ]}
              value={receivedIn}
              onValueChange={setReceivedIn}
            />
          )}
        </Field>
      </div>
    </FormDialog>
  )
}

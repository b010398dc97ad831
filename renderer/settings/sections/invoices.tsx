/*
 * Edits the prefixes for sale and purchase invoices and shows the next numbers beside them as
 * disabled fields. What is typed goes into the shared invoice draft. On submit, save first lays
 * the user's changes over what is stored by now and passes the result to update; reload follows
 * once the request has succeeded.
 */
import { ipcClient } from '#bridge/ipc-client.ts'
import { DraftField } from '#renderer/ui/draft-field.tsx'
import { useT } from '#renderer/ui/language.ts'
import { settings } from '../section-labels.ts'
import type { FormProps } from '../section-props.ts'
import type { SettingsDrafts } from '../settings-drafts.ts'
import { SettingsForm } from './settings-form.tsx'

export function Invoices({ forms: { invoice: form }, save, isSaving, reload }: FormProps) {
  const t = useT()
  // Takes the drafts that save passes in, not the form above, since only those hold the merged
  // values. The next numbers are left out of the request.
  const update = ({ invoice: { salePrefix, purchasePrefix } }: SettingsDrafts) =>
    ipcClient.settings.updateInvoice({ salePrefix, purchasePrefix })
  return (
    <SettingsForm
      submitLabel={settings.saveInvoiceSettings}
      isSaving={isSaving}
      onSubmit={() => save('invoice', update, settings.invoiceSettingsSaved, reload)}
    >
      <DraftField
        {...form}
        name="salePrefix"
        label={settings.salesPrefix}
        maxLength={16}
        isRequired
        isLatin
      />
      <DraftField {...form} name="saleNextNumber" label={settings.nextSalesNumber} disabled isLatin />
      <DraftField
        {...form}
        name="purchasePrefix"
        label={settings.purchasePrefixLabel}
        maxLength={16}
        isRequired
        isLatin
      />
      <DraftField
        {...form}
        name="purchaseNextNumber"
        label={settings.nextPurchaseNumberLabel}
        disabled
        isLatin
      />
      <p className="col-span-full text-small text-quiet">{t(settings.nextNumbersReadOnly)}</p>
    </SettingsForm>
  )
}

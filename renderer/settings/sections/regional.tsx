/*
 * Edits the currency, the default tax rate and the days of expiry warning. All of them are text in
 * the draft and become numbers only when regionalUpdateOf builds the request. The draft is shared
 * with the barcode settings, whose fields this request leaves out.
 */
import { ipcClient } from '#bridge/ipc-client.ts'
import { DraftField } from '#renderer/ui/draft-field.tsx'
import { resolveTextDirection } from '#renderer/ui/text-direction.ts'
import { settings } from '../section-labels.ts'
import type { FormProps } from '../section-props.ts'
import { regionalUpdateOf, type SettingsDrafts } from '../settings-drafts.ts'
import { SettingsForm } from './settings-form.tsx'

/**
 * The symbol's isLatin is worked out again from the draft on each render, so it is off as soon as
 * the text resolves to right-to-left.
 */
export function Regional({ forms: { system: form }, save, isSaving, reload }: FormProps) {
  // The days are forced into 0 to 365, so '400' is sent as 365, but a rate such as '15,5' becomes
  // NaN.
  const update = ({ system }: SettingsDrafts) => ipcClient.settings.updateSystem(regionalUpdateOf(system))
  return (
    <SettingsForm
      submitLabel={settings.saveRegionalSettings}
      isSaving={isSaving}
      onSubmit={() => save('system', update, settings.regionalSettingsSaved, reload)}
    >
      <DraftField
        {...form}
        name="currencyCode"
        label={settings.currencyCode}
        maxLength={8}
        isRequired
        isLatin
      />
      <DraftField
        {...form}
        name="currencySymbol"
        label={settings.currencySymbol}
        maxLength={8}
        isRequired
        isLatin={resolveTextDirection(form.draft.currencySymbol) !== 'rtl'}
      />
      <DraftField
        {...form}
        name="defaultTaxRate"
        label={settings.defaultTaxRate}
        hint={settings.defaultTaxRateHint}
        inputMode="decimal"
        isLatin
      />
      <DraftField
        {...form}
        name="expiryWarningDays"
        label={settings.expiryWarning}
        hint={settings.expiryWarningHint}
        inputMode="numeric"
        isLatin
      />
    </SettingsForm>
  )
}

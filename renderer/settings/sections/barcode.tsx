/*
 * Edits the barcode prefix and the scan mode, which are part of the system draft. Changes go into
 * that draft, and submitting passes the update function to save under the key of the draft.
 */
import { ipcClient } from '#bridge/ipc-client.ts'
import { DraftField } from '#renderer/ui/draft-field.tsx'
import { Field } from '#renderer/ui/field.tsx'
import { useT } from '#renderer/ui/language.ts'
import { Select } from '#renderer/ui/select.tsx'
import { settings } from '../section-labels.ts'
import type { FormProps } from '../section-props.ts'
import { barcodeUpdateOf, type SettingsDrafts } from '../settings-drafts.ts'
import { SettingsForm } from './settings-form.tsx'

export function Barcode({ forms: { system: form }, save, isSaving }: FormProps) {
  const t = useT()
  // The form is also kept whole, because DraftField takes its parts by spreading. The select has
  // no such helper and copies the draft itself, so that a prefix typed before is not lost.
  const { draft, onChange } = form
  // Takes the drafts from save as an argument, and barcodeUpdateOf makes the barcode update out of
  // the system draft.
  const update = ({ system }: SettingsDrafts) => ipcClient.settings.updateSystem(barcodeUpdateOf(system))
  return (
    <SettingsForm
      submitLabel={settings.saveBarcodeSettings}
      isSaving={isSaving}
      onSubmit={() => save('system', update, settings.barcodeSettingsSaved)}
    >
      <DraftField
        {...form}
        name="barcodePrefix"
        label={settings.internalBarcodePrefix}
        maxLength={16}
        isLatin
      />
      <Field label={t(settings.scanMode)}>
        {control => (
          <Select
            {...control}
            options={[
              { value: 'keyboard', text: t(settings.keyboard) },
              { value: 'serial', text: t(settings.serialScanner) },
            ]}
            value={draft.barcodeScanMode}
            onValueChange={barcodeScanMode => onChange({ ...draft, barcodeScanMode })}
          />
        )}
      </Field>
    </SettingsForm>
  )
}

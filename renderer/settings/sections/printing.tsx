/*
 * Edits the printer settings in the documents draft. The printers are loaded apart from the draft,
 * so when listing them fails, a warning appears and the fields stay usable with an empty list.
 */
import { ipcClient } from '#bridge/ipc-client.ts'
import { PrinterFields } from '#renderer/documents/printer-fields.tsx'
import { settingsUpdateOf } from '#renderer/documents/settings-draft.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { settings } from '../section-labels.ts'
import type { FormProps } from '../section-props.ts'
import type { SettingsDrafts } from '../settings-drafts.ts'
import { SettingsForm } from './settings-form.tsx'

const LABELS = { ...settings, systemDefault: settings.defaultPrinter, autoPrint: settings.autoPrintOnSale }

/**
 * Without printing.manage the fields are still shown, but disabled and with no button to save
 * them.
 */
export function Printing({ forms: { documents: form }, printers, may, save, isSaving }: FormProps) {
  // onChange replaces the whole draft, so a changed part has to be merged into it first or the
  // other entries would be lost.
  const { draft, onChange } = form
  const update = ({ documents }: SettingsDrafts) =>
    ipcClient.printing.updateSettings(settingsUpdateOf(documents))
  return (
    <SettingsForm
      submitLabel={settings.savePrinting}
      isSaving={isSaving}
      isReadOnly={!may('printing.manage')}
      onSubmit={() => save('documents', update, settings.printSettingsSaved)}
    >
      <div className="col-span-full grid gap-x-5 gap-y-4 sm:grid-cols-6">
        {printers.error && (
          <div className="col-span-full">
            <Alert tone="warn">{printers.error}</Alert>
          </div>
        )}
        <PrinterFields
          draft={draft}
          onChange={part => onChange({ ...draft, ...part })}
          printers={printers.value ?? []}
          labels={LABELS}
        />
      </div>
    </SettingsForm>
  )
}

/*
 * Shows a form over the printing configuration and saves it, with a test print beside it. The
 * loaded configuration and the user's edits are kept apart, and the draft on screen is computed
 * from both at each render. Saving reads the stored configuration again, lays the changed fields
 * over it and sends the company's details before the print settings. The test print runs as its
 * own job, and the footer's single alert serves saving, test and loading alike.
 */
import { LoaderCircle, Printer } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { isWebClient } from '#bridge/is-web-client.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { changedFields } from '#renderer/ui/changed-fields.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { Dialog } from '#renderer/ui/dialog.tsx'
import { useDirection, useT } from '#renderer/ui/language.ts'
import { useAction } from '#renderer/ui/use-action.ts'
import { useRequest } from '#renderer/ui/use-request.ts'
import { useSent } from '#renderer/ui/use-sent.ts'
import { useCompanyChanges } from './company-changes.ts'
import { CompanyFields } from './company-fields.tsx'
import { PrinterFields } from './printer-fields.tsx'
import { printing } from './printing-labels.ts'
import { companyUpdateOf, draftOf, type SettingsDraft, settingsUpdateOf } from './settings-draft.ts'
import { usePaperJob } from './use-paper-job.ts'

interface PrinterSettingsDialogProps {
  readonly canManage: boolean
  readonly onClose: () => void
  /** Shows the failure of a test print that ended after the dialog was closed. */
  readonly onLateFailure: (message: string) => void
}

/** The shop's details on its documents, its printers, and a test page. */
export function PrinterSettingsDialog({ canManage, onClose, onLateFailure }: PrinterSettingsDialogProps) {
  const t = useT()
  const direction = useDirection()
  // Holds only the fields edited since the last successful load. The others are read from the
  // configuration.
  const [edits, setEdits] = useState<Partial<SettingsDraft>>({})
  const { sent, sending, forget } = useSent<SettingsDraft>()
  // apart, so that the settings can be edited where no printers can be listed
  const printers = useRequest(async () => (isWebClient ? [] : ipcClient.printing.listPrinters()), [direction])
  // The edits are dropped only once the new configuration has arrived, so a failed reload leaves
  // them in place. What was noted as sent goes with them, as it belongs to the previous load.
  const config = useRequest(async () => {
    const loaded = await ipcClient.printing.getConfig()
    setEdits({})
    forget()
    return loaded
  }, [direction])
  const saving = useAction()
  const test = usePaperJob(onLateFailure)
  // The later spread wins: with '1' copies loaded and { copies: '2' } edited, the draft says '2'.
  // Until a configuration is there, draftOf supplies blank texts and its defaults.
  const draft = { ...draftOf(config.value), ...edits }
  // Builds on the latest edits rather than on those of this render, so two changes made before the
  // next render both survive.
  const onChange = (part: Partial<SettingsDraft>) => setEdits(edits => ({ ...edits, ...part }))

  // A failure at any step skips the rest, so the dialog closes only after both updates succeeded,
  // and otherwise stays open with the entries.
  const save = () =>
    saving.run(async () => {
      test.clearError()
      // The update names every company text, so sending the values loaded at opening would undo
      // what was stored elsewhere since then. If the phone number was changed elsewhere and the
      // user edited only the copies, the new phone number is kept and the edited copies are added.
      const latest = {
        ...draftOf(await ipcClient.printing.getConfig()),
        ...changedFields(draftOf(config.value), sent, draft),
      }
      // one after the other: if the VAT number is refused, nothing is stored. All entries count as sent from here on
      await sending(draft, ipcClient.printing.updateCompany(companyUpdateOf(latest)))
      // Raised between the two updates, because the company's details are stored by now even if
      // the print settings are refused next.
      useCompanyChanges.setState(changes => changes + 1)
      await ipcClient.printing.updateSettings(settingsUpdateOf(latest))
      onClose()
    })
  // Uses the format in the draft, saved or not. It is the only field passed on: edited printer
  // names and copies don't reach the test print.
  const printTestPage = () =>
    test.start(() => {
      // A saving error comes first in the alert, so an old one would hide the failure of this
      // test. Saving clears the test's error in the same way.
      saving.clearError()
      return ipcClient.printing.testPrint({ format: draft.defaultFormat })
    })
  // saving the blank form would wipe the company's details
  const isEditable = canManage && config.value !== undefined
  const error = saving.error?.message ?? test.error ?? config.error
  return (
    <Dialog
      open
      size="large"
      onOpenChange={onClose}
      title={t(printing.printerSettingsTitle)}
      onSubmit={() => isEditable && save()}
      isBusy={saving.isBusy}
      footer={
        <div className="flex min-w-0 grow flex-col gap-3">
          {/* beside the buttons: in a small window the form's top is scrolled out of sight */}
          {error && <Alert>{error}</Alert>}
          <div className="flex flex-wrap justify-end gap-2">
            {!isWebClient && (
              <Button className="me-auto" disabled={test.isBusy} onClick={printTestPage}>
                {test.isBusy ? <LoaderCircle className="animate-spin" /> : <Printer />}
                {t(test.isBusy ? printing.testing : printing.testPrint)}
              </Button>
            )}
            {config.error && <Button onClick={config.reload}>{t(common.retry)}</Button>}
            {/* with the focus, so that the Enter of a stray scan neither prints nor saves */}
            <Button autoFocus disabled={saving.isBusy} onClick={onClose}>
              {t(common.close)}
            </Button>
            {canManage && (
              <Button type="submit" look="primary" disabled={!isEditable || saving.isBusy}>
                {t(saving.isBusy ? common.saving : printing.saveSettings)}
              </Button>
            )}
          </div>
        </div>
      }
    >
      <div aria-busy={config.isBusy} className="flex flex-col gap-5">
        <Section title={t(printing.companyInfo)} disabled={!isEditable}>
          <CompanyFields draft={draft} onChange={onChange} />
        </Section>
        <Section title={t(printing.printers)} disabled={!isEditable}>
          {printers.error && (
            <div className="col-span-full">
              <Alert tone="warn">{printers.error}</Alert>
            </div>
          )}
          <PrinterFields draft={draft} onChange={onChange} printers={printers.value ?? []} />
        </Section>
      </div>
    </Dialog>
  )
}

interface SectionProps {
  readonly title: string
  readonly disabled: boolean
  readonly children: ReactNode
}

/**
 * A disabled fieldset disables the controls inside it, so the fields need no flag of their own.
 * From the `sm` width on there are six columns: a span of 3 puts two fields in a row, a span of 2
 * puts three.
 */
const Section = ({ title, disabled, children }: SectionProps) => (
  <fieldset disabled={disabled} className="grid min-w-0 grid-cols-1 gap-x-4 gap-y-3 sm:grid-cols-6">
    <legend className="mb-3 w-full border-b pb-1.5 font-semibold text-accent-text">{title}</legend>
    {children}
  </fieldset>
)

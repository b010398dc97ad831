/*
 * Leads a spreadsheet through the steps file, mapping, preview, importing and done. The outer
 * component keeps what outlives one import, namely the starting choices and a round number used as
 * key; the inner dialog keeps the current choices and takes the stage from useProductImport. Each
 * step draws from the stage and reports back to that hook, and the footer button runs whatever
 * next step the hook offers.
 */
import { useState } from 'react'
import type { ProductImportChoices } from '#contract/product-import.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { Dialog } from '#renderer/ui/dialog.tsx'
import { useT } from '#renderer/ui/language.ts'
import { DoneStep } from './import/done-step.tsx'
import { FileStep } from './import/file-step.tsx'
import { ImportSteps } from './import/import-steps.tsx'
import { MappingStep } from './import/mapping-step.tsx'
import { PreviewStep } from './import/preview-step.tsx'
import { RunningStep } from './import/running-step.tsx'
import { type ReadFile, useProductImport } from './import/use-product-import.ts'
import { products } from './product-labels.ts'

interface ProductImportWizardProps {
  readonly open: boolean
  readonly onOpenChange: (open: boolean) => void
  /** Called when an import run ends, even a failed one. */
  readonly onComplete: () => void
}

/** The spreadsheet import wizard. Stays mounted while closed, so that a running import continues. */
export function ProductImportWizard({ onOpenChange, ...dialog }: ProductImportWizardProps) {
  const [initialChoices, setInitialChoices] = useState<ProductImportChoices>({
    duplicateSkuMode: 'skip',
    duplicateBarcodeMode: 'skip',
    replaceStock: false,
  })
  // Counts the finished or abandoned rounds. As the key of the dialog, a change from 0 to 1
  // discards the stage, the file and the choices in it.
  const [round, setRound] = useState(0)
  return (
    <ImportDialog
      key={round}
      {...dialog}
      initialChoices={initialChoices}
      onClose={(choices, isRunning) => {
        onOpenChange(false)
        // The key must stay the same here: a new one would unmount the dialog that follows the
        // import. Opened again, it shows the same run.
        if (isRunning) return
        setRound(round + 1) // a new key resets the wizard
        // The dialog reads its starting choices on mount alone, so they are set together with the
        // new key. The modes for duplicates carry over to the next file.
        setInitialChoices({ ...choices, replaceStock: false }) // that is chosen for one file only
      }}
    />
  )
}

interface ImportDialogProps extends Omit<ProductImportWizardProps, 'onOpenChange'> {
  readonly initialChoices: ProductImportChoices
  readonly onClose: (choices: ProductImportChoices, isRunning: boolean) => void
}

function ImportDialog({ open, initialChoices, onComplete, onClose }: ImportDialogProps) {
  const t = useT()
  const [choices, setChoices] = useState(initialChoices)
  const work = useProductImport(choices, onComplete)
  // Without next there is no forward button, and Close stands alone in the footer.
  const { stage, isBusy, error, next } = work
  async function choose(file: ReadFile, chosen: ProductImportChoices) {
    // Set before the wait, so the controls show the new choice while the preview is being made
    // again.
    setChoices(chosen)
    // If the preview could not be refreshed, the former choices return, so that they match the
    // preview still on screen. Here choices is the value from the render in which the user chose,
    // not the one just set.
    if (!(await work.refreshPreview(file, chosen))) setChoices(choices)
  }
  // An import that has ended, well or badly, is no longer busy and counts as not running, so
  // closing then resets the wizard.
  const close = () => onClose(choices, stage.step === 'importing' && isBusy)
  return (
    <Dialog
      open={open}
      onOpenChange={close}
      title={t(products.importWizardTitle)}
      size="large"
      footer={
        <>
          <Button onClick={close}>{t(common.close)}</Button>
          {next && (
            <Button
              look="primary"
              disabled={isBusy || next.isBarred}
              // ignore the second click of a double click: it was aimed at the previous step's button
              onClick={event => event.detail < 2 && next.go()}
            >
              {t(next.label)}
            </Button>
          )}
        </>
      }
    >
      <div className="flex h-112 flex-col gap-4">
        <ImportSteps step={stage.step} />
        {error && <Alert>{error.message}</Alert>}
        {stage.step === 'file' && (
          <FileStep isBusy={isBusy} onDownloadTemplate={work.downloadTemplate} onChoose={work.chooseFile} />
        )}
        {stage.step === 'mapping' && (
          <MappingStep
            preview={stage.preview}
            mapping={stage.mapping}
            onChange={mapping => work.setStage({ ...stage, mapping })}
          />
        )}
        {stage.step === 'preview' && (
          <PreviewStep
            preview={stage.preview}
            choices={choices}
            isBusy={isBusy}
            onChoose={chosen => choose(stage, chosen)}
          />
        )}
        {stage.step === 'importing' && <RunningStep progress={stage.progress} isBusy={isBusy} />}
        {stage.step === 'done' && <DoneStep result={stage.result} />}
      </div>
    </Dialog>
  )
}

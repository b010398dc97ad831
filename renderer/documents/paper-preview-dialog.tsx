/*
 * Shows a document in a dialog, lets its paper format be changed, and prints it. The caller owns
 * the format and supplies the functions that load and print, so the dialog works for any preview
 * that has `html`. A change of format or language loads the preview again; its value feeds the
 * sheet, the optional content above it and the state of the print button. Failures of loading and
 * printing share one alert.
 */
import { LoaderCircle, Printer } from 'lucide-react'
import type { ReactNode } from 'react'
import type { ReceiptFormat } from '#contract/printing.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { ChoiceButtons } from '#renderer/ui/choice-buttons.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { Dialog } from '#renderer/ui/dialog.tsx'
import { type Label, useDirection, useT } from '#renderer/ui/language.ts'
import { Reloading } from '#renderer/ui/loading.tsx'
import { RefreshButton } from '#renderer/ui/refresh-button.tsx'
import { useRequest } from '#renderer/ui/use-request.ts'
import { formatOptions } from './format-options.ts'
import { PaperSheet } from './paper-sheet.tsx'
import { printing } from './printing-labels.ts'
import { usePaperJob } from './use-paper-job.ts'

export interface PreviewControls {
  /**
   * When false, only printing is disabled; the preview still loads and its format can be changed.
   */
  readonly canPrint: boolean
  readonly onClose: () => void
  /** Shows the failure of a print that ended after the dialog was closed. */
  readonly onLateFailure: (message: string) => void
}

interface PaperPreviewDialogProps<Preview> extends PreviewControls {
  /**
   * `sheet` is the title of the paper itself, and `empty` is shown when loading has ended without
   * a preview.
   */
  readonly labels: Readonly<Record<'title' | 'sheet' | 'empty' | 'print', Label>>
  readonly format: ReceiptFormat
  /**
   * The dialog keeps no format of its own. The caller must pass the chosen one back as `format`,
   * or the choice has no effect and nothing is loaded again.
   */
  readonly onFormatChange: (format: ReceiptFormat) => void
  /** Asked again when the format or the language changes. */
  readonly load: () => Promise<Preview>
  /**
   * Takes no format, just like `load`, so both functions must be made for the current `format`;
   * otherwise the paper could differ from what is shown.
   */
  readonly print: () => Promise<unknown>
  /** Buttons beside Refresh. */
  readonly tools?: ReactNode
  /** Shown between the buttons and the paper. */
  readonly children?: (preview: Preview | undefined) => ReactNode
}

/** A document as it will be printed, in either format. */
export function PaperPreviewDialog<Preview extends { readonly html: string }>(
  props: PaperPreviewDialogProps<Preview>,
) {
  const { labels, format, onFormatChange, load, print, tools, children, canPrint, onClose } = props
  const t = useT()
  const job = usePaperJob(props.onLateFailure)
  // `load` is not among the dependencies, so a caller may pass a new function on every render
  // without starting a request each time.
  const preview = useRequest(() => {
    // The print error takes precedence in the alert, so one left from an earlier attempt would
    // hide a failure of this request.
    job.clearError()
    return load()
  }, [format, useDirection()])
  const error = job.error ?? preview.error
  return (
    <Dialog
      open
      size="large"
      onOpenChange={onClose}
      title={t(labels.title)}
      footer={
        <>
          <Button onClick={onClose}>{t(common.close)}</Button>
          <Button
            look="primary"
            disabled={!canPrint || job.isBusy || !preview.value}
            onClick={() => job.start(print, onClose)}
          >
            {job.isBusy ? <LoaderCircle className="animate-spin" /> : <Printer />}
            {t(job.isBusy ? common.printing : labels.print)}
          </Button>
        </>
      }
    >
      <div className="flex h-[min(48rem,100dvh-12rem)] flex-col gap-3 pt-0.5">
        <div className="flex items-center gap-2">
          <ChoiceButtons
            label={t(printing.format)}
            className="me-auto w-44"
            options={formatOptions(t)}
            value={format}
            onValueChange={onFormatChange}
          />
          {tools}
          <RefreshButton request={preview} />
        </div>
        {children?.(preview.value)}
        {error && <Alert>{error}</Alert>}
        <Reloading isBusy={preview.isBusy} label={t(printing.loadingPreview)} className="grow">
          <div className="grow overflow-y-scroll rounded-medium border bg-sunken p-4">
            {preview.value ? (
              <PaperSheet title={t(labels.sheet)} html={preview.value.html} />
            ) : (
              !preview.isBusy && <p className="pt-12 text-center text-quiet">{t(labels.empty)}</p>
            )}
          </div>
        </Reloading>
      </div>
    </Dialog>
  )
}

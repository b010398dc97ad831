/*
 * First step of the import wizard: explains the file, warns about VAT and takes the user's choice
 * of file. Outside the web client it also offers a template to download. Both actions are
 * callbacks, so the step holds no state and only reflects whether the caller is busy.
 */
import { Download, FileSpreadsheet } from 'lucide-react'
import { isWebClient } from '#bridge/is-web-client.ts'
import { Button } from '#renderer/ui/button.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { FileChooser } from '#renderer/ui/file-chooser.tsx'
import { useT } from '#renderer/ui/language.ts'
import { BusyLine } from '#renderer/ui/loading.tsx'
import { products } from '../product-labels.ts'
import { BeforeVatNote } from './before-vat-note.tsx'

interface FileStepProps {
  /**
   * Blocks both the chooser and the template button, and swaps the chooser's text for a busy line,
   * so a second file can't be picked while the first is being processed.
   */
  readonly isBusy: boolean
  readonly onDownloadTemplate: () => void
  /**
   * Receives the file as chosen; reading it and refusing an unreadable one is left to the caller.
   */
  readonly onChoose: (file: File) => void
}

export function FileStep({ isBusy, onDownloadTemplate, onChoose }: FileStepProps) {
  const t = useT()
  return (
    <>
      <p className="text-quiet">{t(products.importWizardFileHint)}</p>
      <BeforeVatNote />
      <FileChooser
        label={t(products.selectImportFile)}
        accept=".csv,.txt,.xlsx,.xls"
        disabled={isBusy}
        className="flex grow flex-col items-center justify-center gap-2 rounded-medium border border-dashed border-edge font-medium transition-colors not-aria-disabled:hover:border-accent not-aria-disabled:hover:bg-accent-soft"
        onChoose={onChoose}
      >
        {isBusy ? (
          <BusyLine>{t(common.processing)}</BusyLine>
        ) : (
          <>
            <FileSpreadsheet className="size-7 text-accent-text" aria-hidden />
            {t(products.selectImportFile)}
          </>
        )}
      </FileChooser>
      {!isWebClient && (
        <Button className="self-start" disabled={isBusy} onClick={onDownloadTemplate}>
          <Download />
          {t(products.downloadTemplate)}
        </Button>
      )}
    </>
  )
}

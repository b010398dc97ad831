/*
 * Drives a product import through its stages: a chosen file is read and previewed, its columns are
 * mapped, the preview is repeated with that mapping, and the import then runs to a result. Each
 * stage carries the file, mapping and preview the next one needs, so no step has to read the file
 * again. All requests go through a single action, which gives the wizard one busy flag and one
 * error. A stage changes only when its request has succeeded, except that `importing` is entered
 * before the import is sent.
 */
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { refusal } from '#contract/domain-error.ts'
import { fileMessages } from '#contract/messages/file-messages.ts'
import type {
  ProductImportChoices,
  ProductImportExecuteResult,
  ProductImportFileInput,
  ProductImportMapping,
  ProductImportPreviewResult,
  ProductImportProgress,
} from '#contract/product-import.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { downloadExport } from '#renderer/ui/download-export.ts'
import { contentOf, readAsDataUrl } from '#renderer/ui/read-as-data-url.ts'
import { useAction } from '#renderer/ui/use-action.ts'
import { products } from '../product-labels.ts'

/**
 * What every stage between choosing the file and the result keeps: the encoded file, the user's
 * mapping and the latest preview.
 */
export interface ReadFile {
  readonly file: ProductImportFileInput
  readonly mapping: ProductImportMapping
  readonly preview: ProductImportPreviewResult
}

/**
 * Told apart by `step`, so the progress can be read only while importing and the result only when
 * done.
 */
export type ImportStage =
  | { readonly step: 'file' }
  | (ReadFile & { readonly step: 'mapping' | 'preview' })
  | (ReadFile & { readonly step: 'importing'; readonly progress: ProductImportProgress })
  | { readonly step: 'done'; readonly result: ProductImportExecuteResult }

const BATCH_SIZE = 250

/** The state of one import, from choosing the file to its result. */
export function useProductImport(choices: ProductImportChoices, onComplete: () => void) {
  const [stage, setStage] = useState<ImportStage>({ step: 'file' })
  const { isBusy, error, run } = useAction()

  const downloadTemplate = () =>
    run(async () => {
      const template = await ipcClient.products.downloadImportTemplate({ format: 'xlsx' })
      await downloadExport(template.fileName, template.mimeType, template.dataBase64)
    })
  const chooseFile = (chosen: File) =>
    run(async () => {
      const file = await readFileAsBase64(chosen)
      // Sent without a mapping; the one suggested in the reply becomes the starting point for the
      // mapping step.
      const preview = await ipcClient.products.previewImport({ ...file, ...choices })
      setStage({ step: 'mapping', file, preview, mapping: preview.suggestedMapping })
    })
  /** Also after another choice, because that changes what is refused. */
  const refreshPreview = ({ file, mapping }: ReadFile, chosen = choices) =>
    run(async () => {
      // `chosen` can be passed in because `choices` is the value of the last render, which is
      // still the old one in the handler that changes it.
      const preview = await ipcClient.products.previewImport({ ...file, mapping, ...chosen })
      setStage({ step: 'preview', file, preview, mapping })
    })
  const runImport = ({ file, mapping, preview }: ReadFile) =>
    run(async () => {
      const show = (progress: ProductImportProgress) =>
        setStage({ step: 'importing', file, mapping, preview, progress })
      // Shows the bar at zero before the first progress event, and stores the file and mapping in
      // the stage, where a retry finds them if the import fails.
      show({ processed: 0, total: preview.totalRows })
      // Subscribed before the import is sent, so that no early progress is missed.
      const unsubscribe = ipcClient.products.onImportProgress(show)
      try {
        const result = await ipcClient.products.executeImport({
          file,
          mapping,
          ...choices,
          batchSize: BATCH_SIZE,
        })
        // `finally` follows without another await, so no progress event can come in between and
        // set the stage back to `importing`.
        setStage({ step: 'done', result })
      } finally {
        unsubscribe()
        onComplete() // a run that fails midway has written products, too
      }
    })
  /** The label and action of the wizard's primary button at this step. */
  function nextStep() {
    // `undefined` means no primary button: at `file` choosing a file moves on by itself, and
    // `done` has no next step. A running import has none either, so it can't be started twice.
    switch (stage.step) {
      case 'mapping':
        return { label: products.previewImport, go: () => refreshPreview(stage) }
      case 'preview':
        return {
          label: products.confirmImport,
          go: () => runImport(stage),
          isBarred: stage.preview.errorRows > 0,
        }
      case 'importing': // retry after a failure; rows already written count as duplicates
        return isBusy ? undefined : { label: common.retry, go: () => runImport(stage) }
      case 'file':
      case 'done':
        return undefined
    }
  }
  return { stage, setStage, isBusy, error, next: nextStep(), downloadTemplate, chooseFile, refreshPreview }
}

async function readFileAsBase64(file: File): Promise<ProductImportFileInput> {
  const dataUrl = await readAsDataUrl(file).catch(() => {
    // e.g. the file is still locked by the spreadsheet program
    throw refusal(fileMessages.unreadableFile)
  })
  return {
    fileName: file.name,
    mimeType: file.type || 'application/octet-stream',
    dataBase64: contentOf(dataUrl),
  }
}

import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { useAction } from '#renderer/ui/use-action.ts'

/** Saves a demo document as it was built, so without the sheet's inputs and buttons. */
export function useSavePdf(fileName: string | undefined) {
  const { run, isBusy, error } = useAction()
  const [result, setResult] = useState<{ readonly filePath: string | null }>()
  const save = (html: string) =>
    run(async () => {
      setResult(undefined)
      setResult(await ipcClient.printing.exportPreviewPdf({ html, fileName }))
    })
  return { save, isBusy, error, result }
}

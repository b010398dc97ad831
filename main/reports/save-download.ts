import type { ExportFileInput } from '#contract/table-export.ts'
import type { PrintRunner } from '#main/documents/index.ts'
import { safeName } from './table-export/safe-name.ts'

/** Saves a file that a screen holds where the user chooses. Returns the path, or null when they cancelled. */
export function saveDownload(runner: PrintRunner, { fileName, dataBase64 }: ExportFileInput) {
  // the name may come from outside, as an attachment's does
  const extension = /\.([a-z0-9]{1,8})$/i.exec(fileName)?.[1]
  const request = extension
    ? {
        proposed: `${safeName(fileName.slice(0, -extension.length - 1))}.${extension}`,
        filter: { name: extension.toUpperCase(), extension },
      }
    : { proposed: safeName(fileName) }
  return runner.saveFile(request, () => Buffer.from(dataBase64, 'base64'))
}

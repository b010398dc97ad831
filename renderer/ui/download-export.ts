import { ipcClient } from '#bridge/ipc-client.ts'
import { isWebClient } from '#bridge/is-web-client.ts'

const ADDRESS_LASTS_MS = 30_000

/**
 * Hands a Base64 file to the user: through the save dialog on the desktop, as a download in a browser. False when
 * they cancelled the dialog; rejects when the file could not be saved.
 */
export async function downloadExport(
  fileName: string,
  mimeType: string,
  dataBase64: string,
): Promise<boolean> {
  if (!isWebClient) return (await ipcClient.exports.file({ fileName, dataBase64 })).filePath !== null
  const address = URL.createObjectURL(new Blob([bytesOf(dataBase64)], { type: mimeType }))
  Object.assign(document.createElement('a'), { href: address, download: fileName }).click()
  setTimeout(() => URL.revokeObjectURL(address), ADDRESS_LASTS_MS)
  return true
}

function bytesOf(base64: string): Uint8Array<ArrayBuffer> {
  const text = atob(base64)
  const bytes = new Uint8Array(text.length)
  // a plain loop: with `Uint8Array.from` a large catalog blocks the page for most of a second
  for (let index = 0; index < text.length; index++) bytes[index] = text.charCodeAt(index)
  return bytes
}

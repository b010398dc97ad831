const ADDRESS_LASTS_MS = 30_000

/** Starts the download of a Base64 file from the service process. */
export function downloadExport(fileName: string, mimeType: string, dataBase64: string): void {
  const address = URL.createObjectURL(new Blob([bytesOf(dataBase64)], { type: mimeType }))
  Object.assign(document.createElement('a'), { href: address, download: fileName }).click()
  setTimeout(() => URL.revokeObjectURL(address), ADDRESS_LASTS_MS)
}

function bytesOf(base64: string): Uint8Array<ArrayBuffer> {
  const text = atob(base64)
  const bytes = new Uint8Array(text.length)
  // a plain loop: with `Uint8Array.from` a large catalog blocks the page for most of a second
  for (let index = 0; index < text.length; index++) bytes[index] = text.charCodeAt(index)
  return bytes
}

const ADDRESS_LASTS_MS = 30_000

/** Hands the user a file that the service process has made. */
export function downloadExport(fileName: string, mimeType: string, dataBase64: string): void {
  const bytes = Uint8Array.from(atob(dataBase64), character => character.charCodeAt(0))
  const address = URL.createObjectURL(new Blob([bytes], { type: mimeType }))
  Object.assign(document.createElement('a'), { href: address, download: fileName }).click()
  setTimeout(() => URL.revokeObjectURL(address), ADDRESS_LASTS_MS)
}

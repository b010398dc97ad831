/** Resolves to `data:image/png;base64,…` or the like. */
export const readAsDataUrl = (file: Blob): Promise<string> =>
  new Promise((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(String(reader.result))
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(file)
  })

/** The Base64 payload of a data URL. */
export const contentOf = (dataUrl: string): string => dataUrl.slice(dataUrl.indexOf(',') + 1)

/** The file's content as a text that a page can show or send: `data:image/png;base64,…`. */
export const readAsDataUrl = (file: Blob): Promise<string> =>
  new Promise((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(String(reader.result))
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(file)
  })

/** What stands behind the comma: the content alone, in Base64. */
export const contentOf = (dataUrl: string): string => dataUrl.slice(dataUrl.indexOf(',') + 1)

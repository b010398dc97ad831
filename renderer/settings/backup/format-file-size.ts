/**
 * Turns a byte count into short text with steps of 1024, not 1000.
 */
const KB = 1024
const MB = KB ** 2
const GB = KB ** 3

export function formatFileSize(bytes: number): string {
  if (bytes < KB) return `${bytes} B`
  if (bytes < MB) return `${(bytes / KB).toFixed(1)} KB`
  if (bytes < GB) return `${(bytes / MB).toFixed(2)} MB`
  return `${(bytes / GB).toFixed(2)} GB`
}

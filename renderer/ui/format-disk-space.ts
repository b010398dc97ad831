/**
 * Turns a byte count into a short label in binary units, with one decimal below 10 gigabytes.
 */
export function formatDiskSpace(bytes: number, isRightToLeft: boolean): string {
  const gigabytes = bytes / 1024 ** 3
  if (gigabytes >= 1) {
    const text = gigabytes >= 10 ? Math.round(gigabytes) : gigabytes.toFixed(1)
    return `${text} ${isRightToLeft ? 'غيغابايت' : 'GB'}`
  }
  // 300 bytes round to 0, so they show as 1.
  const megabytes = Math.max(1, Math.round(bytes / 1024 ** 2))
  return `${megabytes} ${isRightToLeft ? 'ميغابايت' : 'MB'}`
}

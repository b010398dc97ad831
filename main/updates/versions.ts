/** 1, 0 or -1. Any number of parts; one that isn't a number equals whatever stands opposite. */
export function compareVersions(left: string, right: string): 1 | 0 | -1 {
  const a = left.split('.')
  const b = right.split('.')
  for (let index = 0; index < Math.max(a.length, b.length); index++) {
    const one = Number.parseInt(a[index] ?? '0', 10)
    const other = Number.parseInt(b[index] ?? '0', 10)
    if (one > other) return 1
    if (one < other) return -1
  }
  return 0
}

/** Compares three numbers alone, so that no suffix such as "-beta" makes a version newer. */
export function isNewerVersion(candidate: string | null, current: string): boolean {
  if (!candidate || !current) return false
  return compareVersions(threeNumbers(candidate), threeNumbers(current)) === 1
}

const threeNumbers = (version: string): string =>
  [...version.replace(/^v/, '').split(/[.+-]/), 0, 0]
    .slice(0, 3)
    .map(part => Number.parseInt(String(part), 10) || 0)
    .join('.')

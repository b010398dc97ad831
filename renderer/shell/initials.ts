/** The first letters of a name's first two words. */
export const initials = (displayName: string): string =>
  displayName
    .trim()
    .split(/\s+/)
    .slice(0, 2)
    .map(word => [...word][0]?.toUpperCase())
    .join('\u200c') // zero-width non-joiner: keeps Arabic letters from joining

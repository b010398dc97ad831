/** What a device's first invoice names as the hash before it: the authority's digest of the text "0". */
export const INITIAL_PREVIOUS_HASH =
  'NWZlY2ViNjZmZmM4NmYzOGQ5NTI3ODZjNmQ2OTZjNzljMmRiYzIzOWRkNGU5MWI0NjcyOWQ3M2EyN2ZiNTdlOQ=='

export const resolvePreviousInvoiceHash = (...candidates: (string | null | undefined)[]): string =>
  candidates.find(candidate => candidate?.trim()) ?? INITIAL_PREVIOUS_HASH

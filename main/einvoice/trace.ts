/** To the standard error stream and not the diagnostic log. Never a key, a secret or a token. */
export const trace = (source: 'EGS' | 'client', line: string): void =>
  console.error(`[ZATCA][SDK][${source}] ${line}`)

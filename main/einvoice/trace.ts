/**
 * To the standard error stream and not the diagnostic log. Never a key, a secret or a token. Our tests switch it off:
 * its lines would hide their own.
 */
export function trace(source: 'EGS' | 'client', line: string): void {
  if (process.env.KOLVEN_EINVOICE_TRACE !== 'off') console.error(`[ZATCA][SDK][${source}] ${line}`)
}

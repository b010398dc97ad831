const READING_GROUPS = new Set(['reports', 'dashboard'])

/** The first words of the actions that are safe to retry. */
const HARMLESS_WORDS = new Set(
  `accounts aging alerts assets attachment balance budget cash cost current expired failures find get income
  integrity invoices journal ledger list login logout me monitor month next onboarding preview purchase queue
  recon report restore sales search statement status trial valuation vat version`.split(/\s+/),
)

/** Whether a request may be retried after its response was lost. False for unknown channels. */
export function isSafeToRepeat(channel: string): boolean {
  const levels = channel.split(':')
  const [word = ''] = (levels.at(-1) ?? '').split('-')
  return READING_GROUPS.has(levels[0] ?? '') || HARMLESS_WORDS.has(word)
}

const READING_GROUPS = new Set(['reports', 'dashboard'])

/** The first words of the actions that change nothing. */
const READING_WORDS = new Set(
  `accounts aging alerts assets attachment balance budget cash cost current expired failures find get income
  integrity invoices journal ledger list me monitor month next onboarding preview purchase queue recon report
  restore sales search statement status trial valuation vat version`.split(/\s+/),
)

/** Is it safe to repeat this request without looking first? Whatever isn't known to read may have written. */
export function onlyReads(channel: string): boolean {
  const [group = '', ...rest] = channel.split(':')
  const [word = ''] = (rest.at(-1) ?? '').split('-')
  return READING_GROUPS.has(group) || READING_WORDS.has(word)
}

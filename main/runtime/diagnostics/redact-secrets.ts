type Rule = readonly [pattern: RegExp, replacement: string | ((...match: string[]) => string)]

// Each pattern consumes a whole run of characters, match or not, so hostile input takes linear time. Order matters:
// credentials are redacted before the URL query that may contain them.
const RULES: readonly Rule[] = [
  [
    /-----BEGIN [^\n-]{0,64}(?:PRIVATE KEY|CERTIFICATE REQUEST)[^\n-]{0,64}-----[\s\S]*?(?:-----END [^\n-]+-----|$)/g,
    '[REDACTED PEM]',
  ],
  [
    /\b((?:passphrase|cookie|(?:api|device)[_-]?key|[a-z_]*(?:password|token))["']?\s*[:=]\s*)(?:"[^"\n]*"|'[^'\n]*'|[^\s,;&}]+)/gi,
    '$1[REDACTED]',
  ],
  [/\beyJ[\w-]+(\.[\w-]+\.[\w-]+\b)?/g, (run, rest) => (rest ? '[REDACTED JWT]' : run)],
  [/\b[\w.+-]+(@[\w.-]+\.[a-z]{2,}\b)?/gi, (run, domain) => (domain ? '[REDACTED EMAIL]' : run)],
  [/(?:\+966|00966|966|0)5\d{8}\b/g, '[REDACTED PHONE]'],
  [/([a-z]:\\users\\)[^\\\r\n]+/gi, '$1[USER]'],
  [/(https?:\/\/[^\s?#]+)([?#][^\s)]+)?/gi, (run, address, query) => (query ? `${address}?[REDACTED]` : run)],
  [/\b[\w+/=-]{48,}\b/g, '[REDACTED BLOB]'],
  [
    /((?:otp|private[\s_-]*key|csid|secret|binary[\s_-]*security[\s_-]*token|authorization|csr)[^"\s:={},]{0,64}"?\s*[:=]\s*"?)(?:(?<=")[^"\n]+|(?<!")[^",}\n]{1,400})/gi,
    '$1[REDACTED]',
  ],
  [/\b((?:otp|secret|token|authorization|csid)\s*[:=]\s*)[^\s,;&}]{1,200}/gi, '$1[REDACTED]'],
  [/\bBasic\s+[A-Za-z\d+/=]{8,}/g, 'Basic [REDACTED]'],
  [/\bBearer\s+[\w.~+/=-]{8,}/g, 'Bearer [REDACTED]'],
]

// fast path: every rule needs one of these two to match, and most log texts have neither
const MARK = /[:=@\d]|eyJ|Basic|Bearer|-----/
const LONG_RUN = /\b[\w+/=-]{48}/

/** Removes secrets and personal data from a text before it is logged or uploaded. */
export function redactSecrets<Text extends string | null | undefined>(text: Text): Text | string {
  if (!text || !(MARK.test(text) || LONG_RUN.test(text))) return text
  let clean: string = text
  for (const [pattern, replacement] of RULES)
    clean =
      typeof replacement === 'string'
        ? clean.replace(pattern, replacement)
        : clean.replace(pattern, replacement)
  return clean
}

// read this far past the cut, so that a secret that spans it is still recognised
const READ_AHEAD = 16_000

/** The first characters of the redacted text, at a cost that doesn't grow with the text. */
export function redactedStart(text: string, length: number): string {
  const read = length + READ_AHEAD
  // copied, because a slice keeps the whole of its text in memory
  const start = text.length > read ? Buffer.from(text.slice(0, read)).toString() : text
  return redactSecrets(start).slice(0, length)
}

/** A hash or a UUID for a trace line. */
export function shortHash(text: string | null | undefined): string {
  if (!text) return 'null'
  return text.length > 16 ? `${text.slice(0, 16)}…` : text
}

import type { WebWindowOptions } from './desktop-host.ts'

/** The pattern of the addresses that a window may show, as text: the page's own guard tests them too. */
export function shownAddresses({ origin, pages }: Pick<WebWindowOptions, 'origin' | 'pages'>): string {
  const paths = pages ? `(${pages.map(RegExp.escape).join('|')})(?=[/?#]|$)` : '/'
  return `^${RegExp.escape(origin)}${paths}`
}

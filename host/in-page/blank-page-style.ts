import type { WindowFrame } from '../desktop-host.ts'

/** Serialized and run in the page, so it must not use outer variables. */
export function styleInPage({ title, background }: Pick<WindowFrame, 'title' | 'background'>): void {
  if (window !== window.top || location.protocol !== 'data:') return
  function style(): void {
    document.title = title
    document.documentElement.style.background = background
  }
  if (document.readyState === 'loading') document.addEventListener('DOMContentLoaded', style)
  else style()
}

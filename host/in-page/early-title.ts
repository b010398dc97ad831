// These functions are serialized and run in the bridge's isolated world, so they must not use outer
// variables.

/** Sets a title on the still-empty document; without one, the title bar shows the URL. */
export function showEarlyTitle(title: string): void {
  if (window !== window.top || location.protocol === 'data:' || document.documentElement) return
  document.appendChild(document.createElement('title')).text = title
}

/** The parser needs the document empty again. */
export function removeEarlyTitle(): void {
  if (document.documentElement instanceof HTMLTitleElement) document.documentElement.remove()
}

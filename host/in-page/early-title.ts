// These run in the bridge's world. Their texts are sent to the browser, so they use nothing from outside
// themselves.

/** Names a page that is still empty: without a title, the window is headed with the page's address. */
export function showEarlyTitle(title: string): void {
  if (window !== window.top || location.protocol === 'data:' || document.documentElement) return
  document.appendChild(document.createElement('title')).text = title
}

/** The parser needs the document empty again. */
export function removeEarlyTitle(): void {
  if (document.documentElement instanceof HTMLTitleElement) document.documentElement.remove()
}

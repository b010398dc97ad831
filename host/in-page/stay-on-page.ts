// These functions are serialized and run in the page, so they must not use outer variables.

/** In the page's own world: `window.open` opens nothing, and tells `stayOnPage` what was asked for. */
export function refuseWindowOpen(openEvent: string): void {
  window.open = (address = '') => {
    window.dispatchEvent(new CustomEvent(openEvent, { detail: String(address) }))
    return null
  }
}

/**
 * In the isolated world: blocks and reports new windows, and navigation to addresses that don't match the pattern;
 * downloads pass. A page that has drawn such a place by itself gives way to `home`.
 */
export function stayOnPage(
  origin: string,
  shown: string,
  home: string | null,
  toHost: string,
  openEvent: string,
): void {
  if (window !== window.top || window.origin !== origin) return
  const world = window as unknown as Record<string, (text: string) => void>
  const report = world[toHost] as (text: string) => void

  interface NavigateEvent extends Event {
    readonly destination: { readonly url: string; readonly sameDocument: boolean }
    readonly downloadRequest: string | null
  }
  const { navigation } = window as unknown as { navigation: EventTarget }
  navigation.addEventListener('navigate', event => {
    const { destination, downloadRequest } = event as NavigateEvent
    if (downloadRequest !== null || new RegExp(shown).test(destination.url)) return
    event.preventDefault()
    report(JSON.stringify({ leave: destination.url }))
    if (home !== null && destination.sameDocument) returnTo(home)
  })

  function returnTo(address: string): void {
    document.documentElement.style.setProperty('display', 'none', 'important')
    // a page that leaves as soon as it has loaded would otherwise load again without a pause
    setTimeout(() => location.replace(address), 500)
  }

  function reportNewWindow(address: string): void {
    const url = address === '' ? null : URL.parse(address, document.baseURI)
    if (url) report(JSON.stringify({ newWindow: url.href }))
  }
  window.addEventListener(openEvent, event => reportNewWindow(String((event as CustomEvent).detail)))

  function refuseNewWindow(event: MouseEvent): void {
    const link = event.composedPath().find(node => node instanceof HTMLAnchorElement)
    if (!link || event.button > 1) return
    const named = !['', '_self', '_top', '_parent'].includes(link.target)
    const modified = event.button === 1 || event.ctrlKey || event.metaKey || event.shiftKey || event.altKey
    if (!named && !modified) return
    event.preventDefault()
    reportNewWindow(link.href)
  }
  window.addEventListener('click', refuseNewWindow, true)
  window.addEventListener('auxclick', refuseNewWindow, true)
}

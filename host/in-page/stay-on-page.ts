/**
 * Blocks and reports navigation to other origins, and blocks links that open a new window; downloads pass.
 * Serialized and run in the bridge's isolated world, so it must not use outer variables.
 */
export function stayOnPage(origin: string, toHost: string): void {
  if (window !== window.top || window.origin !== origin) return
  const world = window as unknown as Record<string, (text: string) => void>
  const report = world[toHost] as (text: string) => void

  interface NavigateEvent extends Event {
    readonly destination: { readonly url: string }
    readonly downloadRequest: string | null
  }
  const { navigation } = window as unknown as { navigation: EventTarget }
  navigation.addEventListener('navigate', event => {
    const { destination, downloadRequest } = event as NavigateEvent
    if (downloadRequest !== null || destination.url.startsWith(`${origin}/`)) return
    event.preventDefault()
    report(JSON.stringify({ leave: destination.url }))
  })

  function refuseNewWindow(event: MouseEvent): void {
    const link = event.composedPath().find(node => node instanceof HTMLAnchorElement)
    if (!link) return
    const named = link.target !== '' && link.target !== '_self'
    if (named || event.button === 1 || event.ctrlKey || event.metaKey || event.shiftKey || event.altKey)
      event.preventDefault()
  }
  window.addEventListener('click', refuseNewWindow, true)
  window.addEventListener('auxclick', refuseNewWindow, true)
}

/**
 * Runs in the bridge's world and keeps the browser from showing its menu, from zooming, and from opening or
 * downloading what is dropped on the window. Its text is sent to the browser, so it uses nothing from outside
 * itself.
 */
export function disableBrowserGestures(): void {
  window.addEventListener('contextmenu', event => event.preventDefault(), true)
  window.addEventListener('wheel', event => event.ctrlKey && event.preventDefault(), {
    capture: true,
    passive: false,
  })

  function refuseStrayDrop(event: DragEvent): void {
    const { target, dataTransfer, defaultPrevented: isTakenByPage } = event
    if (isTakenByPage || !dataTransfer) return
    const takers = dataTransfer.types.includes('Files')
      ? 'input[type=file]:enabled'
      : ':read-write:not([type=date], [type=time], [type=month], [type=datetime-local])'
    if (target instanceof Element && target.matches(takers)) return
    event.preventDefault()
    dataTransfer.dropEffect = 'none'
  }
  // while bubbling, so that the page's own drop zones come first
  window.addEventListener('dragover', refuseStrayDrop)
  window.addEventListener('drop', refuseStrayDrop)
}

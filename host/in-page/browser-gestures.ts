/**
 * Disables the browser's context menu, zooming, undoing in another field, and opening or downloading of dropped files.
 * Serialized and run in the bridge's isolated world, so it must not use outer variables.
 */
export function disableBrowserGestures(): void {
  window.addEventListener('contextmenu', event => event.preventDefault(), true)
  window.addEventListener('wheel', event => event.ctrlKey && event.preventDefault(), {
    capture: true,
    passive: false,
  })

  // with nothing left to undo in a field, Ctrl+Z would go on in the one before it, also behind an open dialog
  function stayInField(event: InputEvent): void {
    if (event.inputType.startsWith('history') && event.target !== document.activeElement)
      event.preventDefault()
  }
  window.addEventListener('beforeinput', stayInField, true)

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

/**
 * Disables the browser's shortcuts: reload, close, print, find, zoom. The page still receives every key,
 * these with `defaultPrevented` set. Serialized and run in the bridge's isolated world, so it must not use
 * outer variables.
 */
export function disableBrowserKeys(developerTools: boolean, canReload: boolean): void {
  /** The name of a stroke, such as "Ctrl+Shift+Z". */
  function strokeOf({ key, keyCode, ctrlKey, metaKey, altKey, shiftKey }: KeyboardEvent): string {
    // on an Arabic layout Ctrl+C has the key "ؤ"; only its key code still says "C"
    const name = keyCode >= 65 && keyCode <= 90 ? String.fromCharCode(keyCode) : key
    return `${ctrlKey || metaKey ? 'Ctrl+' : ''}${altKey ? 'Alt+' : ''}${shiftKey ? 'Shift+' : ''}${name}`
  }

  // an allowlist for Ctrl and Alt, because shortcuts differ between browsers and versions
  const allowed = [
    /^Ctrl\+([ACVXYZ]|Shift\+[VZ]|Insert|Delete|Backspace)$/,
    /^Ctrl\+(Shift\+)?(Arrow\w+|Home|End)$/,
    /^Ctrl\+Alt\+(Shift\+)?.$/, // AltGr on Windows, which types characters
    /^Ctrl\+Shift\+(Control|Shift)$/, // switches a field's text direction on Windows
    /^Alt\+Arrow(Up|Down)$/, // opens a dropdown
    /^Alt\+F4$/, // the system's way to close a window
    /^Ctrl\+0$/, // resets the zoom, should one have slipped through
    /^Shift\+F10$/, // a field's context menu
    ...(developerTools ? [/^(F12|Ctrl\+Shift\+I)$/] : []),
    ...(canReload ? [/^(F5|Ctrl\+R)$/] : []),
  ]
  const browsers =
    /^(Ctrl|Alt)\+|^Shift\+Escape$|^(Shift\+)?(F\d+|Browser\w+|Zoom\w+|Close|New|Open|Save|Print|Find|Help)$/

  function isForBrowser(event: KeyboardEvent): boolean {
    // some scanners type each character as Alt and its number on the keypad
    if (event.altKey && /^Numpad\d$/.test(event.code)) return false
    const stroke = strokeOf(event)
    return browsers.test(stroke) && !allowed.some(pattern => pattern.test(stroke))
  }

  // capture phase, so that a page handler's `stopPropagation` can't bypass this
  window.addEventListener('keydown', event => isForBrowser(event) && event.preventDefault(), true)

  // keys in an open date picker bypass the page, so block the reload or close that they can trigger
  window.addEventListener('beforeunload', event => {
    if (CSS.supports('selector(:open)') && document.querySelector('input:open')) event.preventDefault()
  })
}

/**
 * Runs in the bridge's world and keeps the browser from acting on its own shortcuts: reload, close, print,
 * find, zoom. The page still hears every key, but finds these with `defaultPrevented` already set. Its text
 * is sent to the browser, so it uses nothing from outside itself.
 */
export function disableBrowserKeys(developerTools: boolean): void {
  /** The name of a stroke, such as "Ctrl+Shift+Z". */
  function strokeOf({ key, keyCode, ctrlKey, metaKey, altKey, shiftKey }: KeyboardEvent): string {
    // on an Arabic layout Ctrl+C has the key "ؤ"; only its key code still says "C"
    const name = keyCode >= 65 && keyCode <= 90 ? String.fromCharCode(keyCode) : key
    return `${ctrlKey || metaKey ? 'Ctrl+' : ''}${altKey ? 'Alt+' : ''}${shiftKey ? 'Shift+' : ''}${name}`
  }

  // with Ctrl or Alt only what is listed stays: each browser and each version has other shortcuts
  const allowed = [
    /^Ctrl\+([ACVXYZ]|Shift\+[VZ]|Insert|Delete|Backspace)$/,
    /^Ctrl\+(Shift\+)?(Arrow\w+|Home|End)$/,
    /^Ctrl\+Alt\+(Shift\+)?.$/, // AltGr on Windows, which types characters
    /^Ctrl\+Shift\+(Control|Shift)$/, // turns the writing direction of a field on Windows
    /^Alt\+Arrow(Up|Down)$/, // opens a list
    /^Alt\+F4$/, // the system's way to close a window
    /^Ctrl\+0$/, // back to the normal size, should a zoom have slipped through
    /^Shift\+F10$/, // the menu of a field
    ...(developerTools ? [/^(F12|Ctrl\+Shift\+I)$/] : []),
  ]
  const browsers =
    /^(Ctrl|Alt)\+|^Shift\+Escape$|^(Shift\+)?(F\d+|Browser\w+|Zoom\w+|Close|New|Open|Save|Print|Find|Help)$/

  function isForBrowser(event: KeyboardEvent): boolean {
    // some scanners type each character as Alt and its number on the keypad
    if (event.altKey && /^Numpad\d$/.test(event.code)) return false
    const stroke = strokeOf(event)
    return browsers.test(stroke) && !allowed.some(pattern => pattern.test(stroke))
  }

  // while capturing, so that a handler of the page that stops the event can't let it through
  window.addEventListener('keydown', event => isForBrowser(event) && event.preventDefault(), true)

  // the open calendar of a date field passes keys straight to the browser: at least the form isn't lost
  window.addEventListener('beforeunload', event => {
    if (CSS.supports('selector(:open)') && document.querySelector('input:open')) event.preventDefault()
  })
}

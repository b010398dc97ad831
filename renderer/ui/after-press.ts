/** Runs this once no mouse button is held: what moves under the mouse before that loses its click. */
export function afterPress(run: () => void): void {
  if (document.querySelector(':active')) addEventListener('mouseup', run, { capture: true, once: true })
  else run()
}

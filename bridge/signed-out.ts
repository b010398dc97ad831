const EVENT = 'kolven:signed-out'

/** Tells the page that whoever worked here no longer does. */
export const announceSignedOut = (): unknown => window.dispatchEvent(new Event(EVENT))

/** Gives back what ends the subscription. */
export function onSignedOut(listener: () => void): () => void {
  window.addEventListener(EVENT, listener)
  return () => window.removeEventListener(EVENT, listener)
}

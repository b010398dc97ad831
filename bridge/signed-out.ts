const EVENT = 'kolven:signed-out'

/** Notifies the page that the user is signed out. */
export const announceSignedOut = (): unknown => window.dispatchEvent(new Event(EVENT))

/** Returns the function that unsubscribes. */
export function onSignedOut(listener: () => void): () => void {
  window.addEventListener(EVENT, listener)
  return () => window.removeEventListener(EVENT, listener)
}

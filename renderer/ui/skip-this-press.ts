/** While a press is under way, keeps it from clicking what it is on. */
export function skipThisPress(): void {
  const end = new AbortController()
  const { signal } = end
  const skip = (event: Event) => {
    event.preventDefault()
    event.stopImmediatePropagation()
    end.abort()
  }
  addEventListener('click', skip, { capture: true, signal })
  // the next press or key is another matter
  for (const type of ['pointerdown', 'keydown'])
    addEventListener(type, () => end.abort(), { capture: true, signal })
}

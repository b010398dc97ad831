/**
 * Has the jobs of one printer follow each other. Together, a short receipt would overtake a long one, and at a rush each
 * would take as long as all.
 */
export function takeTurns() {
  const last = new Map<string, Promise<void>>()
  return (printer: string, print: () => Promise<void>): Promise<void> => {
    const printed = (last.get(printer) ?? Promise.resolve()).then(print, print)
    last.set(printer, printed)
    return printed
  }
}

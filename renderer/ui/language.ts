import { createContext, use } from 'react'
import { create } from 'zustand'
import type { Direction, Label } from '#common/label.ts'

export { type Direction, type Label, labelIn, shellLabel } from '#common/label.ts'

/** The direction selects the language: "rtl" is Arabic. The shell persists it with its own state. */
export const useLanguageStore = create<{ readonly direction: Direction }>()(() => ({ direction: 'rtl' }))

/** Around a screen that has only one language, so that the shared pieces in it speak that one too. */
export const FixedDirection = createContext<Direction | undefined>(undefined)

export function useDirection(): Direction {
  const chosen = useLanguageStore(state => state.direction)
  return use(FixedDirection) ?? chosen
}

export const currentDirection = (): Direction => useLanguageStore.getState().direction
export const setDirection = (direction: Direction): void => useLanguageStore.setState({ direction })
export const toggleDirection = (): void => setDirection(currentDirection() === 'ltr' ? 'rtl' : 'ltr')

// stable references, so that effects and memos can depend on them
const inArabic = (label: Label): string => label.ar
const inEnglish = (label: Label): string => label.en

/** Returns `t`, which picks a label's text in the current language. */
export const useT = (): ((label: Label) => string) => (useDirection() === 'rtl' ? inArabic : inEnglish)

type Placeholder = 'bank' | 'cash' | 'count' | 'date' | 'name' | 'page' | 'total'

/** `fill('Page {page}', { page: 2 })` is `Page 2`. */
export const fill = (text: string, values: Partial<Record<Placeholder, string | number>>): string =>
  Object.entries(values).reduce(
    // a replacer function, so that "$&" in a value isn't expanded
    (filled, [name, value]) => filled.replace(`{${name}}`, () => String(value)),
    text,
  )

import { toAuthError } from '#bridge/boundary-errors.ts'
import { currentDirection, type Label } from './language.ts'

/** Why a request failed, in the screen's language. */
export const refusalText = (failure: unknown): string => toAuthError(failure, currentDirection()).message

/** The same in both languages, for a message that stays when the language changes. */
export const refusalLabel = (failure: unknown): Label => ({
  en: toAuthError(failure, 'ltr').message,
  ar: toAuthError(failure, 'rtl').message,
})

import { toAuthError } from '#bridge/boundary-errors.ts'
import { currentDirection } from './language.ts'

/** Why a request failed, in the screen's language. */
export const refusalText = (failure: unknown): string => toAuthError(failure, currentDirection()).message

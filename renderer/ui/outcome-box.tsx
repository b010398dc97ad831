/*
 * An action's result travels as a plain value that `good` or `bad` builds and `OutcomeBox` draws;
 * its label is translated only there, so the value is tied to no language.
 */
import { Alert } from './alert.tsx'
import { type Label, useT } from './language.ts'
import { Success } from './success.tsx'

/** How an action ended. */
export interface Outcome {
  readonly isGood: boolean
  readonly text: Label
}

export const good = (text: Label): Outcome => ({ isGood: true, text })
export const bad = (text: Label): Outcome => ({ isGood: false, text })

export function OutcomeBox({ isGood, text }: Outcome) {
  const t = useT()
  return isGood ? <Success>{t(text)}</Success> : <Alert>{t(text)}</Alert>
}

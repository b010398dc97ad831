/*
 * Turns the end of an action into a message: good and bad build the value, and OutcomeBox draws it
 * as a status line on success and as an Alert otherwise.
 */
import { CircleCheck } from 'lucide-react'
import { Alert } from '#renderer/ui/alert.tsx'
import { type Label, useT } from '#renderer/ui/language.ts'

/** How an action ended. */
export interface Outcome {
  readonly isGood: boolean
  readonly text: Label
}

export const good = (text: Label): Outcome => ({ isGood: true, text })
export const bad = (text: Label): Outcome => ({ isGood: false, text })

export function OutcomeBox({ isGood, text }: Outcome) {
  const t = useT()
  if (!isGood) return <Alert>{t(text)}</Alert>
  // The status role lets screen readers announce the message without moving the focus. The icon is
  // hidden from them because the text already says it.
  return (
    <p role="status" className="flex items-start gap-2.5 rounded-medium bg-good-soft px-3.5 py-2.5 text-good">
      <CircleCheck className="mt-0.5 size-4.5 shrink-0" aria-hidden />
      {t(text)}
    </p>
  )
}

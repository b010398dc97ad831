/*
 * Puts an open question to the user in the shared confirmation dialog and reports the outcome
 * through answer.
 */
import { ConfirmActionDialog } from '#renderer/ui/confirm-action-dialog.tsx'
import { useT } from '#renderer/ui/language.ts'
import type { OpenQuestion } from './use-question.ts'

export function QuestionDialog({ question, answer }: OpenQuestion) {
  const { title, description, label, isDestructive = false } = question
  const t = useT()
  // Always open while mounted, so the parent closes it by unmounting. Any change of openness
  // counts as a no.
  return (
    <ConfirmActionDialog
      open
      title={t(title)}
      description={<span className="thumb-sized">{t(description)}</span>}
      actionLabel={t(label)}
      destructive={isDestructive}
      onOpenChange={() => answer(false)}
      onConfirm={() => answer(true)}
    />
  )
}

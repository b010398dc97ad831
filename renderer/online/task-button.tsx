/*
 * Draws the button of one ordering-site task and derives its look from the shared running task,
 * with no state of its own.
 */
import { LoaderCircle, type LucideIcon } from 'lucide-react'
import { Button } from '#renderer/ui/button.tsx'
import { type Label, useT } from '#renderer/ui/language.ts'
import type { OrderingSite, SiteTask } from './use-ordering-site.ts'

interface TaskButtonProps {
  /**
   * Undefined when nothing runs, which is the only case in which the button can be pressed.
   */
  readonly running: OrderingSite['task']
  readonly task: SiteTask
  readonly label: Label
  readonly Icon: LucideIcon
  readonly isPrimary?: boolean
  readonly size?: 'small' | 'large'
  readonly onClick: () => void
}

/** While one task runs, its button shows it and all are off. */
export function TaskButton({ running, task, label, Icon, isPrimary, size, onClick }: TaskButtonProps) {
  const t = useT()
  // A bind task has the slug in its name, so "bind mycafe" spins only on the button given that
  // same text.
  const isRunning = running === task
  const Shown = isRunning ? LoaderCircle : Icon
  return (
    <Button
      look={isPrimary ? 'primary' : 'outline'}
      size={size}
      aria-busy={isRunning}
      disabled={running !== undefined}
      onClick={onClick}
    >
      <Shown className={isRunning ? 'animate-spin' : ''} aria-hidden />
      {t(label)}
    </Button>
  )
}

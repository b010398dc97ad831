/*
 * Shows the database state as a colored icon and label, with the details in a hint. The state
 * alone picks the look; the message and file path appear only in the hint.
 */
import { CircleAlert, CircleCheck, LoaderCircle } from 'lucide-react'
import type { DatabaseStatus } from '#contract/runtime.ts'
import { Hint } from '#renderer/ui/hint.tsx'
import { useT } from '#renderer/ui/language.ts'
import { shellUi } from './labels.ts'

/**
 * Indexed by the status's state, so each possible state needs an entry here.
 */
const LOOKS = {
  connected: { color: 'text-good', label: shellUi.dbActive, icon: <CircleCheck aria-hidden /> },
  checking: {
    color: 'text-accent-text',
    label: shellUi.dbChecking,
    icon: <LoaderCircle className="animate-spin" aria-hidden />,
  },
  unavailable: { color: 'text-bad', label: shellUi.dbUnavailable, icon: <CircleAlert aria-hidden /> },
} as const

interface DatabaseHealthProps {
  readonly status: DatabaseStatus
}

export function DatabaseHealth({ status }: DatabaseHealthProps) {
  const t = useT()
  const { color, label, icon } = LOOKS[status.state]
  // The message takes its direction from its own text, while a path stays left to right even in an
  // Arabic layout.
  const details = (
    <>
      <p dir="auto">{status.message}</p>
      {status.filePath && <p dir="ltr">{status.filePath}</p>}
    </>
  )
  return (
    <Hint text={details}>
      <span
        role="status"
        className={`inline-flex items-center gap-1.5 text-tiny font-medium whitespace-nowrap [&_svg]:size-3.5 ${color}`}
      >
        {icon}
        {t(label)}
      </span>
    </Hint>
  )
}

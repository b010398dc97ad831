import { classes } from '#renderer/ui/classes.ts'

const TONES = {
  good: 'bg-good-soft text-good',
  warn: 'bg-warn-soft text-warn',
  bad: 'bg-bad-soft text-bad',
} as const

export interface Outcome {
  readonly tone: keyof typeof TONES
  readonly text: string
  /** Follows the text, left to right. */
  readonly path?: string
}

/** What came of a request that the service answered; a failed request is an `Alert`. */
export const OutcomeLine = ({ tone, text, path }: Outcome) => (
  <p role="status" className={classes('rounded-medium px-3.5 py-2.5 wrap-anywhere', TONES[tone])}>
    {text}
    {path && (
      <bdi dir="ltr" className="inline-block max-w-full">
        {path}
      </bdi>
    )}
  </p>
)

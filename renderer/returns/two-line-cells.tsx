/*
 * Builds table cells of two lines, the lower one small, quiet and cut by CutText.
 */
import { CutText } from '#renderer/ui/cut-text.tsx'
import { formatOptionalTime } from '#renderer/ui/format-date.ts'

export const SecondLine = ({ children }: { readonly children: string }) => (
  <span className="block text-small text-quiet">
    <CutText>{children}</CutText>
  </span>
)

/**
 * Both can be null: a missing number shows as a dash, and a missing time is left to
 * formatOptionalTime.
 */
interface NumberAndTimeProps {
  readonly number: string | null
  readonly time: string | null
}

/** A document's number, and under it when it was completed. */
export const NumberAndTime = ({ number, time }: NumberAndTimeProps) => (
  <div className="whitespace-nowrap tabular-nums">
    <bdi className="font-medium">{number ?? '—'}</bdi>
    <SecondLine>{formatOptionalTime(time)}</SecondLine>
  </div>
)

/**
 * Draws a bar filled to `percent`, which goes unchanged into both the width and the value that
 * screen readers announce.
 */
interface ProgressBarProps {
  /** The accessible name. */
  readonly label: string
  /** From 0 to 100. */
  readonly percent: number
}

export const ProgressBar = ({ label, percent }: ProgressBarProps) => (
  <div
    role="progressbar"
    aria-label={label}
    aria-valuenow={percent}
    className="h-2 shrink-0 overflow-hidden rounded-full bg-sunken"
  >
    <div
      className="h-full rounded-full bg-accent transition-[width] duration-300"
      style={{ width: `${percent}%` }}
    />
  </div>
)

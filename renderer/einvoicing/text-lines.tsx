import { classes } from '#renderer/ui/classes.ts'
import { OwnDirection } from '#renderer/ui/own-direction.tsx'

interface TextLinesProps {
  readonly lines: readonly string[]
  readonly className?: string
}

/** Messages, one under the other, each in its own direction: the tax authority's are mostly English. */
export const TextLines = ({ lines, className }: TextLinesProps) =>
  lines.length > 0 && (
    <ul className={classes('wrap-anywhere', className)}>
      {lines.map((line, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a message can repeat, and the list never reorders
        <li key={index}>
          <OwnDirection>{line}</OwnDirection>
        </li>
      ))}
    </ul>
  )

import { type Label, useT } from '#renderer/ui/language.ts'
import { Arabic } from '#renderer/ui/own-direction.tsx'

interface WithArabicProps {
  readonly label: Label
  /** The Arabic stands below. */
  readonly isStacked?: boolean
}

/** A term of the books. On the English screens, the Arabic one stands beside it. */
export function WithArabic({ label, isStacked }: WithArabicProps) {
  const text = useT()(label)
  if (text === label.ar) return text
  return (
    <span className={isStacked ? 'inline-flex flex-col' : undefined}>
      {text} <Arabic>{label.ar}</Arabic>
    </span>
  )
}

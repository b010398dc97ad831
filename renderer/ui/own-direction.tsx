import type { ReactNode } from 'react'

interface TextProps {
  readonly children: ReactNode
}

// inline-block: a short text aligns with the page, a long one wraps in its own direction
const OWN_LINES = 'inline-block max-w-full text-start'

/** A text that can be in either language, such as a refusal: its first letter decides its direction. */
export const OwnDirection = ({ children }: TextProps) => <bdi className={OWN_LINES}>{children}</bdi>

/** A text that is Arabic on the English screens too. */
export const Arabic = ({ children }: TextProps) => (
  <bdi lang="ar" dir="rtl" className={OWN_LINES}>
    {children}
  </bdi>
)

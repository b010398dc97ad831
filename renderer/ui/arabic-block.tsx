import type { ReactNode } from 'react'
import { FixedDirection } from './language.ts'

interface ArabicBlockProps {
  readonly className?: string
  readonly children: ReactNode
}

/** A part of a form that is Arabic and right to left on the English screens too. */
export const ArabicBlock = ({ className, children }: ArabicBlockProps) => (
  <FixedDirection value="rtl">
    <div lang="ar" dir="rtl" className={className}>
      {children}
    </div>
  </FixedDirection>
)

import type { ReactNode } from 'react'
import { common } from './common-labels.ts'
import { useT } from './language.ts'

interface EmptyStateProps {
  readonly icon?: ReactNode
  readonly title: string
  readonly hint?: string
  /** The list may hold more than a search or a filter has found, so the rest isn't said. */
  readonly isNarrowed?: boolean
  readonly children?: ReactNode
}

/** Shown in place of an empty list. */
export function EmptyState({ icon, title, hint, isNarrowed, children }: EmptyStateProps) {
  const t = useT()
  return (
    <div className="flex grow flex-col items-center justify-center gap-1 px-6 py-14 text-center in-[.list-card]:py-2">
      {icon && (
        <div className="mb-3 rounded-full bg-sunken p-3.5 text-quiet [&_svg]:size-6" aria-hidden>
          {icon}
        </div>
      )}
      <h3 className="text-large font-semibold">{isNarrowed ? t(common.noMatches) : title}</h3>
      {hint && !isNarrowed && <p className="max-w-md text-quiet">{hint}</p>}
      {children && !isNarrowed && <div className="mt-4">{children}</div>}
    </div>
  )
}

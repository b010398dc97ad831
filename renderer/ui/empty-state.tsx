import type { ReactNode } from 'react'

interface EmptyStateProps {
  readonly icon?: ReactNode
  readonly title: string
  readonly hint?: string
  readonly children?: ReactNode
}

/** Shown in place of an empty list. */
export const EmptyState = ({ icon, title, hint, children }: EmptyStateProps) => (
  <div className="flex grow flex-col items-center justify-center gap-1 px-6 py-14 text-center in-[.list-card]:py-2">
    {icon && (
      <div className="mb-3 rounded-full bg-sunken p-3.5 text-quiet [&_svg]:size-6" aria-hidden>
        {icon}
      </div>
    )}
    <h3 className="text-large font-semibold">{title}</h3>
    {hint && <p className="max-w-md text-quiet">{hint}</p>}
    {children && <div className="mt-4">{children}</div>}
  </div>
)

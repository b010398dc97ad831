import type { ReactNode } from 'react'

/** Says that an action has succeeded. A failure is an `Alert`. */
export const Success = ({ children }: { readonly children: ReactNode }) => (
  <p role="status" className="rounded-medium bg-good-soft px-3.5 py-2.5 wrap-anywhere text-good">
    {children}
  </p>
)

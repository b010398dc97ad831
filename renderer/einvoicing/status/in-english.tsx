import type { ReactNode } from 'react'

/** The technical tabs are English within the Arabic portal. */
export const InEnglish = ({ children }: { readonly children: ReactNode }) => (
  <div lang="en" dir="ltr" className="flex flex-col gap-4">
    {children}
  </div>
)

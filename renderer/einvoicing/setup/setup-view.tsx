import { ShieldCheck } from 'lucide-react'
import type { ReactNode } from 'react'
import { Button } from '#renderer/ui/button.tsx'
import { PageHeader } from '#renderer/ui/page.tsx'
import { portal } from '../portal-labels.ts'
import { DeviceSetupForm } from './device-setup-form.tsx'

interface SetupViewProps {
  /** Without a status there may be a device after all, and a new one would take its place. */
  readonly isStatusKnown: boolean
  readonly onRefresh: () => Promise<void>
  /** The portal's alerts. */
  readonly children: ReactNode
}

export const SetupView = ({ isStatusKnown, onRefresh, children }: SetupViewProps) => (
  <div className="mx-auto flex w-full max-w-3xl flex-col gap-5">
    <PageHeader icon={<ShieldCheck />} title={portal.setupTitle} description={portal.setupText} />
    {children}
    {isStatusKnown ? (
      <DeviceSetupForm onSuccess={onRefresh} />
    ) : (
      <Button className="self-center" onClick={onRefresh}>
        {portal.retry}
      </Button>
    )}
  </div>
)

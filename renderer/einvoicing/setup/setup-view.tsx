import { ShieldCheck } from 'lucide-react'
import type { ReactNode } from 'react'
import { Button } from '#renderer/ui/button.tsx'
import { PageHeader } from '#renderer/ui/page.tsx'
import { portal } from '../portal-labels.ts'
import { DeviceSetupForm } from './device-setup-form.tsx'

interface SetupViewProps {
  /** False hides the form: the shop may have a device already, which a new one would replace. */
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

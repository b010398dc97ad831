import type { ZatcaStatus } from '#contract/zatca-status.ts'

/** The status of a shop that has a device: what the portal's tabs are given. */
export type DeviceStatus = ZatcaStatus & { readonly device: NonNullable<ZatcaStatus['device']> }

export const hasDevice = (status: ZatcaStatus | undefined): status is DeviceStatus => Boolean(status?.device)

/** Not while the keys are only locked: they open again with the master key, and a new device couldn't be stored. */
export const canLinkAnew = (status: ZatcaStatus | undefined): boolean =>
  status?.keyProblem === 'lost' || status?.keyProblem === 'unreadable'

export const environmentOf = ({ config }: ZatcaStatus): string => config?.environment.toUpperCase() ?? 'N/A'

export const isSandbox = ({ config }: ZatcaStatus): boolean => config?.environment === 'sandbox'

export interface TabProps {
  readonly status: DeviceStatus
  readonly onRefresh: () => Promise<void>
  /** Loads the status again without the spinner, so that the open tab keeps its state. */
  readonly onRecount: () => Promise<void>
  /** What the last renewal said. The portal keeps it, because the load after a renewal starts the tab anew. */
  readonly renewalMessage: string | undefined
  /** Keeps the message and loads the status again. */
  readonly onRenewed: (message: string) => Promise<void>
}

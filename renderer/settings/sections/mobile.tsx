import { OnlineOrdersPanel } from '#renderer/online/receiver/online-orders-panel.tsx'
import { CloudSyncPanel } from '#renderer/remote/cloud-sync-panel.tsx'
import { CloudWorkspacePanel } from '#renderer/remote/cloud-workspace-panel.tsx'
import { PosSyncPanel } from '#renderer/remote/pos-sync-panel.tsx'
import type { PanelProps } from '../section-props.ts'

/** What the shop's other devices and the servers have to do with this one. */
export const Mobile = ({ actor }: PanelProps) => (
  <div className="flex flex-col gap-6">
    <PosSyncPanel actor={actor} />
    <CloudWorkspacePanel actor={actor} />
    <CloudSyncPanel actor={actor} />
    <div className="border-t pt-6 empty:hidden">
      <OnlineOrdersPanel actor={actor} />
    </div>
  </div>
)

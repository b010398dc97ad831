import { isWebClient } from '#bridge/is-web-client.ts'
import { ArchiveBox } from './archive/archive-box.tsx'
import { ZatcaMonitorPanel } from './monitor/monitor-panel.tsx'
import type { TabProps } from './portal-status.ts'

export const InvoicesTab = ({ onRecount }: Pick<TabProps, 'onRecount'>) => (
  <div className="flex flex-col gap-4">
    {/* the archive goes into a folder of the desktop */}
    {!isWebClient && <ArchiveBox />}
    <ZatcaMonitorPanel onRecount={onRecount} />
  </div>
)

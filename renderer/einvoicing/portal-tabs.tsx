/*
 * Shows the portal as a row of tabs with the panel of the open one under it. The caller holds
 * which tab is open: `open` comes in, a choice goes out through `onOpen`, and nothing switches
 * here until a new `open` arrives. The `TABS` table drives both the triggers and the panels, so
 * the two can't get out of step. Radix mounts only the open panel's content, so what a tab keeps
 * in local state is gone once another tab is opened.
 */
import { Tabs } from 'radix-ui'
import type { ComponentType } from 'react'
import { isWebClient } from '#bridge/is-web-client.ts'
import { FixedDirection } from '#renderer/ui/language.ts'
import { ArchiveBox } from './archive/archive-box.tsx'
import { OnboardingLogTab } from './log/onboarding-log-tab.tsx'
import { ZatcaMonitorPanel } from './monitor/monitor-panel.tsx'
import { portal, tabLabels } from './portal-labels.ts'
import type { TabProps } from './portal-status.ts'
import { OnboardingTab } from './setup/onboarding-tab.tsx'
import { DeviceTab } from './status/device-tab.tsx'
import { OverviewTab } from './status/overview-tab.tsx'
import { QueueTab } from './status/queue-tab.tsx'

/**
 * Taken from the label table, so a row in `TABS` without a label doesn't compile. The reverse
 * isn't checked: a label without a row simply gives no tab.
 */
export type TabId = keyof typeof tabLabels

const InvoicesTab = ({ onRecount }: Pick<TabProps, 'onRecount'>) => (
  <div className="flex flex-col gap-4">
    {/* the archive goes into a folder of the desktop */}
    {!isWebClient && <ArchiveBox />}
    <ZatcaMonitorPanel onRecount={onRecount} />
  </div>
)

/**
 * The order here is the order on screen. A tab may ask for fewer props than `TabProps`, as
 * `InvoicesTab` does.
 */
const TABS: readonly (readonly [TabId, ComponentType<TabProps>])[] = [
  ['overview', OverviewTab],
  ['device', DeviceTab],
  ['onboarding', OnboardingTab],
  ['invoices', InvoicesTab],
  ['queue', QueueTab],
  ['log', OnboardingLogTab],
]

interface PortalTabsProps extends TabProps {
  readonly open: TabId
  readonly onOpen: (id: TabId) => void
}

export function PortalTabs({ open, onOpen, ...tabProps }: PortalTabsProps) {
  function change(value: string) {
    // Radix hands back a plain string; looking it up in the table turns it into a `TabId` without
    // a cast. For an unknown value the `?? []` leaves `id` undefined, and the change is ignored.
    const [id] = TABS.find(([id]) => id === value) ?? []
    if (id) onOpen(id)
  }
  return (
    <Tabs.Root dir="rtl" value={open} onValueChange={change} className="flex flex-col gap-5">
      <Tabs.List aria-label={portal.title} className="flex flex-wrap gap-x-1 border-b">
        {TABS.map(([id]) => (
          <Tabs.Trigger
            key={id}
            value={id}
            className="-mb-px h-10 border-b-2 border-transparent px-3.5 font-medium whitespace-nowrap text-quiet transition-colors hover:text-ink focus-visible:-outline-offset-2 aria-selected:border-accent aria-selected:text-accent-text"
          >
            {tabLabels[id]}
          </Tabs.Trigger>
        ))}
      </Tabs.List>
      {TABS.map(([id, Tab]) => (
        <Tabs.Content key={id} value={id} className="flex flex-col gap-4">
          <FixedDirection value="rtl">
            <Tab {...tabProps} />
          </FixedDirection>
        </Tabs.Content>
      ))}
    </Tabs.Root>
  )
}

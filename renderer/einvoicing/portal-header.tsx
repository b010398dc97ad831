/*
 * Draws the top of the portal: the title with its unlink and refresh buttons, and the row of
 * figures. Both parts only read the status they are given. Unlinking takes two steps: the button
 * opens a question, and only confirming it calls onUnlink. While the parent reports that it is
 * running, the button is disabled and changes its text.
 */
import { Clock, FileText, Globe, Hash, RefreshCw, ShieldCheck, Unlink } from 'lucide-react'
import { useState } from 'react'
import { Button } from '#renderer/ui/button.tsx'
import { ConfirmActionDialog } from '#renderer/ui/confirm-action-dialog.tsx'
import { FigureCard } from '#renderer/ui/figure-card.tsx'
import { Hint } from '#renderer/ui/hint.tsx'
import { IconButton } from '#renderer/ui/icon-button.tsx'
import { fill } from '#renderer/ui/language.ts'
import { Arabic, OwnDirection } from '#renderer/ui/own-direction.tsx'
import { PageHeader } from '#renderer/ui/page.tsx'
import { portal } from './portal-labels.ts'
import { environmentOf, type TabProps } from './portal-status.ts'

interface PortalHeaderProps extends Pick<TabProps, 'status' | 'onRefresh' | 'onRecount'> {
  readonly isUnlinking: boolean
  readonly onUnlink: () => void
}

export function PortalHeader({ status, isUnlinking, onUnlink, onRefresh, onRecount }: PortalHeaderProps) {
  // `config` can be missing, and then the description has no environment name. `device` cannot,
  // because the tabs' status type requires one.
  const { config, device, stats } = status
  const [isAsking, setAsking] = useState(false)
  function ask() {
    // The question opens at once with the count at hand. If the recount raises it from 0 to 3, the
    // new status arrives as a prop and the warning appears in the open dialog.
    setAsking(true)
    void onRecount() // the question warns of waiting e-invoices, and the page may have been open for hours
  }
  return (
    <>
      <PageHeader
        icon={<ShieldCheck />}
        title={portal.title}
        description={`${config?.environment.toUpperCase() ?? ''} Environment • ${device.egsSerialNumber}`}
      >
        <Hint text={portal.unlinkHint}>
          <Button disabled={isUnlinking} onClick={ask}>
            <Unlink />
            {isUnlinking ? portal.unlinking : portal.unlink}
          </Button>
        </Hint>
        <IconButton label={portal.refresh} onClick={onRefresh}>
          <RefreshCw />
        </IconButton>
      </PageHeader>
      <ConfirmActionDialog
        open={isAsking}
        onOpenChange={setAsking}
        title={portal.unlink}
        description={
          <span className="flex flex-col gap-2">
            <OwnDirection>{portal.unlinkQuestion.en}</OwnDirection>
            <Arabic>{portal.unlinkQuestion.ar}</Arabic>
          </span>
        }
        error={stats.pending > 0 ? fill(portal.unlinkStrands, { count: stats.pending }) : undefined}
        actionLabel={portal.unlink}
        destructive
        onConfirm={() => {
          // The dialog closes before the unlinking starts, so its progress is seen on the button.
          setAsking(false)
          onUnlink()
        }}
      />
    </>
  )
}

export function StatCards({ status }: Pick<TabProps, 'status'>) {
  // A pending count of 0 keeps the plain tone, and 1 or more turns the card to 'warn'. Without a
  // config, the environment card reads 'N/A', where the header leaves the name out.
  const { device, stats } = status
  return (
    <div className="flex flex-wrap gap-3 *:flex-1">
      <FigureCard icon={<Globe />} label={portal.environment} value={environmentOf(status)} />
      <FigureCard icon={<FileText />} label={portal.totalInvoices} value={String(stats.totalInvoices)} />
      <FigureCard
        icon={<Clock />}
        label={portal.pending}
        value={String(stats.pending)}
        tone={stats.pending > 0 ? 'warn' : undefined}
      />
      <FigureCard icon={<Hash />} label={portal.counter} value={String(device.currentIcv)} />
    </div>
  )
}

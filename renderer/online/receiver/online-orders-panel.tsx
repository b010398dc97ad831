/*
 * Puts the receiver's parts together in one section: orders that wait, the connection form, the
 * outcome of the last action, the state line and the recent orders. One call of useReceiver feeds
 * them, so an action in the form refreshes the status and the list shown below it.
 */
import type { AuthenticatedUser } from '#contract/access.ts'
import { usePermissions } from '#renderer/access/use-permissions.ts'
import { useT } from '#renderer/ui/language.ts'
import { OutcomeBox } from '#renderer/ui/outcome-box.tsx'
import { WaitingOrders } from '../waiting-orders.tsx'
import { ConnectionForm } from './connection-form.tsx'
import { receiver as labels } from './receiver-labels.ts'
import { ReceiverState } from './receiver-state.tsx'
import { RecentOrders } from './recent-orders.tsx'
import { useReceiver } from './use-receiver.ts'

interface OnlineOrdersPanelProps {
  readonly actor: AuthenticatedUser
}

/** The connection to the server that online orders come from. Nothing is shown where its state can't be read. */
export function OnlineOrdersPanel({ actor }: OnlineOrdersPanelProps) {
  const t = useT()
  const { may } = usePermissions(actor)
  // Without this permission the hook asks for no orders, the list stays empty and the table at the
  // end is left out.
  const receiver = useReceiver(may('sales.complete'))
  const { status, orders, outcome } = receiver
  // Stands after the hooks because React needs the same hooks to run on each render. Below it the
  // status is known to be present.
  if (!status) return null
  return (
    <section className="flex flex-col gap-4">
      <div>
        <h3 className="font-semibold">{t(labels.title)}</h3>
        <p className="text-quiet">{t(labels.description)}</p>
      </div>
      {status.waitingFor && <WaitingOrders of={status.waitingFor} />}
      <ConnectionForm receiver={receiver} status={status} may={may} />
      {outcome && <OutcomeBox {...outcome} />}
      <ReceiverState status={status} />
      {orders.length > 0 && <RecentOrders orders={orders} />}
    </section>
  )
}

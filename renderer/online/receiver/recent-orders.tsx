/*
 * Shows the latest orders handed to it as a table of number, place, items, total, payment and
 * kitchen status. The texts come from shared order helpers and from order-texts, so the cells
 * mostly choose between cases. Payment is the involved one: something left to settle takes
 * precedence over the payment state.
 */
import { formatMoney } from '#common/format-money.ts'
import type { OnlineOrderMapping } from '#contract/online.ts'
import { PAYMENT_LABEL } from '#renderer/restaurant/orders/order-labels.ts'
import { placeOf } from '#renderer/restaurant/orders/order-place.ts'
import { toSettle } from '#renderer/restaurant/orders/order-view.ts'
import { Badge } from '#renderer/ui/badge.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { labelIn, useT } from '#renderer/ui/language.ts'
import { OwnDirection } from '#renderer/ui/own-direction.tsx'
import { Card } from '#renderer/ui/page.tsx'
import { RecordTable } from '#renderer/ui/record-table.tsx'
import { changeOf, itemsOf } from './order-texts.ts'
import { KITCHEN_STATUS, receiver as labels } from './receiver-labels.ts'

/**
 * The cut is taken from the front of the list as it arrives, with no sorting here: of 45 orders
 * the first 30 are shown.
 */
const MAX_SHOWN = 30

export function RecentOrders({ orders }: { readonly orders: readonly OnlineOrderMapping[] }) {
  const t = useT()
  // The id is set after the spread, so it is the online order id even if the order carries an id
  // of its own. Totals are kept in cents and divided for display: 1250 becomes 12.5 before it is
  // formatted.
  return (
    <Card className="overflow-hidden">
      <RecordTable
        className="max-h-none!" // it scrolls with the whole section
        minWidth={520}
        rows={orders.slice(0, MAX_SHOWN).map(order => ({ ...order, id: order.onlineOrderId }))}
        columns={[
          { title: '#', kind: 'code', cell: ({ orderNumber }) => orderNumber ?? '—' },
          { title: t(common.type), cell: order => <OwnDirection>{t(placeOf(order))}</OwnDirection> },
          { title: t(labels.items), cell: order => <OwnDirection>{itemsOf(order)}</OwnDirection> },
          { title: t(common.total), kind: 'money', cell: ({ totalCents }) => formatMoney(totalCents / 100) },
          {
            title: t(labels.payment),
            // An order with something to settle shows one badge for each thing that happened, and
            // the change below them, whatever its payment says. Otherwise a payment that is
            // missing counts as due, and due leaves the cell empty.
            cell: ({ payment = 'due', unsettled }) =>
              unsettled ? (
                <>
                  {toSettle(unsettled).map(({ whatHappened }) => (
                    <Badge key={whatHappened.en} tone="bad">
                      {t(whatHappened)}
                    </Badge>
                  ))}
                  <p>
                    <OwnDirection>{changeOf(unsettled)}</OwnDirection>
                  </p>
                </>
              ) : (
                payment !== 'due' && <Badge tone="good">{t(PAYMENT_LABEL[payment])}</Badge>
              ),
          },
          {
            title: t(labels.kitchen),
            kind: 'status',
            cell: ({ posStatus }) => {
              // A status that the table doesn't know is shown as it came, so the cell still tells
              // something.
              const label = labelIn(KITCHEN_STATUS, posStatus)
              return label ? t(label) : posStatus
            },
          },
        ]}
      />
    </Card>
  )
}

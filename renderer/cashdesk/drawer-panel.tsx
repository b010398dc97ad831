/*
 * Shows the cash register with a badge for its state and, below, either the figures of the open
 * session or a hint that there is none. It has no state of its own and takes its figures from the
 * status it is given.
 */
import { builtInName } from '#common/built-in-names.ts'
import { formatMoney } from '#common/format-money.ts'
import type { CashStatusSummary } from '#contract/cash.ts'
import { Badge } from '#renderer/ui/badge.tsx'
import { useT } from '#renderer/ui/language.ts'
import { Card } from '#renderer/ui/page.tsx'
import { cash } from './cash-labels.ts'
import { FigureList } from './figures.tsx'

/**
 * The presence of openSession alone decides both the badge and the lower part, so they cannot
 * disagree. The current balance is shown as received, not worked out from the transactions here.
 */
export function DrawerPanel({ status: { register, openSession } }: { readonly status: CashStatusSummary }) {
  const t = useT()
  return (
    <Card className="flex flex-col gap-3 p-4">
      <header className="flex items-start justify-between gap-6">
        <div>
          <h2 className="text-large font-semibold">{builtInName(register.name, t)}</h2>
          <p className="text-small text-quiet">{t(cash.mainRegister)}</p>
        </div>
        <Badge tone={openSession ? 'good' : 'neutral'}>
          {t(openSession ? cash.sessionOpen : cash.noOpenSession)}
        </Badge>
      </header>
      {openSession ? (
        <FigureList
          className="grid-cols-4"
          figures={[
            [cash.openingBalance, formatMoney(openSession.openingBalance)],
            [cash.currentBalance, formatMoney(openSession.currentBalance)],
            [cash.openedBy, openSession.openedBy.displayName],
          ]}
        />
      ) : (
        <p className="text-quiet">{t(cash.noOpenSessionHint)}</p>
      )}
    </Card>
  )
}

/*
 * Draws two panels of the shifts page from props alone: the switch for whether sales need a shift,
 * and the figures of the current one. Neither keeps state, so they change when the page passes new
 * data.
 */
import { formatMoney } from '#common/format-money.ts'
import type { SafeShiftSummary } from '#contract/shifts.ts'
import { Badge } from '#renderer/ui/badge.tsx'
import { Checkbox } from '#renderer/ui/checkbox.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { useT } from '#renderer/ui/language.ts'
import { Card, PageHeader } from '#renderer/ui/page.tsx'
import { FigureList } from './figures.tsx'
import { shifts } from './shift-labels.ts'

interface ShiftPolicyPanelProps {
  /**
   * Comes from the loaded settings, not from a local choice: a click is reported through onChange,
   * and the new value arrives here after the page has reloaded.
   */
  readonly isRequired: boolean
  readonly onChange: (isRequired: boolean) => void
}

export function ShiftPolicyPanel({ isRequired, onChange }: ShiftPolicyPanelProps) {
  const t = useT()
  return (
    <Card className="flex items-center justify-between gap-6 px-4 py-3">
      <div>
        <h2 className="font-semibold">{t(shifts.requireShiftForSales)}</h2>
        <p className="text-small text-quiet">{t(shifts.requireShiftForSalesHint)}</p>
      </div>
      <Checkbox checked={isRequired} onCheckedChange={onChange}>
        {t(common.enabled)}
      </Checkbox>
    </Card>
  )
}

/**
 * Null means that no shift is open, not that data is still loading, because the page renders this
 * panel only once it has a status. The badge then turns neutral and a hint takes the place of the
 * figures.
 */
export function CurrentShiftPanel({ shift }: { readonly shift: SafeShiftSummary | null }) {
  const t = useT()
  return (
    <Card className="flex flex-col gap-3 p-4">
      <PageHeader isSection title={t(shifts.currentShift)}>
        <Badge tone={shift ? 'good' : 'neutral'}>{t(shift ? common.active : shifts.notStarted)}</Badge>
      </PageHeader>
      {shift ? (
        <FigureList
          className="grid-cols-4"
          figures={[
            [shifts.openingCash, formatMoney(shift.openingCash)],
            [shifts.salesTotal, formatMoney(shift.salesTotal)],
            [shifts.cashSales, formatMoney(shift.cashSales)],
            [shifts.salesCount, shift.salesCount],
          ]}
        />
      ) : (
        <p className="text-quiet">{t(shifts.startShiftHint)}</p>
      )}
    </Card>
  )
}

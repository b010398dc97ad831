/*
 * Joins the shift data, the user's permissions and the two dialogs into one page. The desk loads
 * status, report and history together, and each part is drawn once its data is there and, where it
 * changes something, the user has the permission for it. A dialog sends its request with the key
 * it is handed, then reloads the desk before closing. A changed policy is sent through the desk's
 * run and followed by a reload too.
 */
import { Lock, Plus } from 'lucide-react'
import { useEffect } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { fromCents, toCents } from '#common/decimal.ts'
import { formatMoney } from '#common/format-money.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import { usePermissions } from '#renderer/access/use-permissions.ts'
import { showShiftStatus } from '#renderer/shell/show-shift-status.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { currentDirection, useT } from '#renderer/ui/language.ts'
import { Page, PageHeader } from '#renderer/ui/page.tsx'
import { RefreshButton } from '#renderer/ui/refresh-button.tsx'
import { forgetUnanswered } from '#renderer/ui/send-once.ts'
import { ClosingDialog } from './closing-dialog.tsx'
import { FigureCards } from './figures.tsx'
import { OpeningDialog } from './opening-dialog.tsx'
import { ShiftHistory } from './shift-history.tsx'
import { shifts } from './shift-labels.ts'
import { CurrentShiftPanel, ShiftPolicyPanel } from './shift-panels.tsx'
import { useDeskDialog } from './use-desk-dialog.ts'
import { useDeskPage } from './use-desk-page.ts'

/** The user's own shift, the shifts of all cashiers, and the rule that a sale needs one. */
export function ShiftsManagementPage({ actor }: { readonly actor: AuthenticatedUser }) {
  const t = useT()
  const { may } = usePermissions(actor)
  const desk = useDeskPage(ipcClient.shifts)
  // One state serves both dialogs, so at most one of them is open.
  const { dialog, openDialog, ends } = useDeskDialog<'start' | 'end'>(desk.request.reload)

  // There is no value before the first load has finished; the empty object leaves both names
  // undefined until then.
  const { status, report } = desk.request.value ?? {}
  // Undefined while loading, null without an open shift. The start button tests for null exactly,
  // so it does not appear before the answer is known.
  const shift = status?.currentShift
  // Runs when a load brings a new status. The direction needs no place in the list, because the
  // desk's request depends on it and loads again when it changes.
  useEffect(() => {
    if (status) showShiftStatus(status, currentDirection())
    if (status?.currentShift) forgetUnanswered(START) // the next one is another matter
  }, [status])

  // The expected cash is added in whole cents: 0.1 and 0.2 become 10 + 20 = 30 and then 0.3, where
  // adding the numbers directly would give 0.30000000000000004. The shift's id as key gives each
  // new shift a closing dialog with fresh state.
  return (
    <Page>
      <PageHeader title={t(shifts.title)} description={t(shifts.description)}>
        <RefreshButton request={desk.request} />
        {shift === null && may('shifts.open') && (
          <Button look="primary" onClick={() => openDialog('start')}>
            <Plus />
            {t(shifts.startShift)}
          </Button>
        )}
        {shift && may('shifts.close') && (
          <Button look="primary" onClick={() => openDialog('end')}>
            <Lock />
            {t(shifts.endShift)}
          </Button>
        )}
      </PageHeader>
      {desk.error && <Alert>{desk.error}</Alert>}
      {status && may('shifts.manage') && (
        <ShiftPolicyPanel
          isRequired={status.settings.requireShiftForSales}
          onChange={requireShiftForSales =>
            desk.run(() =>
              ipcClient.shifts.updateSettings({ requireShiftForSales }).then(desk.request.reload),
            )
          }
        />
      )}
      {report && (
        <FigureCards
          figures={[
            [shifts.openShiftCount, String(report.openShiftCount)],
            [shifts.closedShiftCount, String(report.closedShiftCount)],
            [shifts.trackedSales, formatMoney(report.totalSales)],
            [shifts.cashSales, formatMoney(report.totalCashSales)],
          ]}
        />
      )}
      {status && <CurrentShiftPanel shift={status.currentShift} />}
      <ShiftHistory desk={desk} />

      <OpeningDialog
        open={dialog === 'start'}
        labels={{ title: shifts.startShift, amount: shifts.openingCash, submit: shifts.startShift }}
        about={START}
        send={(openingCash, notes, key) => ipcClient.shifts.start({ openingCash, notes }, key)}
        {...ends}
      />
      {shift && (
        // mounted for as long as the shift is open, so that a count survives a cancel
        <ClosingDialog
          key={shift.id}
          open={dialog === 'end'}
          labels={END_LABELS}
          parts={[
            [shifts.openingCash, shift.openingCash],
            [shifts.cashSales, shift.cashSales],
          ]}
          expected={fromCents(toCents(shift.openingCash) + toCents(shift.cashSales))}
          notes={shift.notes}
          about={`shift end ${shift.id}`}
          send={(actualCash, notes, key) =>
            ipcClient.shifts.end({ shiftId: shift.id, actualCash, notes }, key)
          }
          {...ends}
        />
      )}
    </Page>
  )
}

/**
 * Names the start request for the dialog and for forgetUnanswered, so both must use this same
 * text. The end request has the shift's id in its name instead. Being declared below the component
 * is fine, as it is read only when the component runs.
 */
const START = 'shift start'

const END_LABELS = {
  title: shifts.endShift,
  expected: shifts.expectedCash,
  actual: shifts.actualCash,
  difference: shifts.cashDifference,
  counted: shifts.countedCash,
  submit: shifts.endShift,
}

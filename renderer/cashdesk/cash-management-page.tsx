/*
 * Shows the state of the cash drawer and offers what can be done with it: open a session if there
 * is none, or record a transaction in the open one and close it. useDeskPage supplies the data,
 * and useDeskDialog keeps which of the three dialogs is open and gets the reload of that data.
 * Each button needs both the right state of the session and the permission for it. The dialogs
 * send their own request with a key that they are handed.
 */
import { ArrowLeftRight, Lock, Plus } from 'lucide-react'
import { useEffect } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { formatMoney } from '#common/format-money.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import { usePermissions } from '#renderer/access/use-permissions.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { useT } from '#renderer/ui/language.ts'
import { Page, PageHeader } from '#renderer/ui/page.tsx'
import { RefreshButton } from '#renderer/ui/refresh-button.tsx'
import { forgetUnanswered } from '#renderer/ui/send-once.ts'
import { cash } from './cash-labels.ts'
import { ClosingDialog } from './closing-dialog.tsx'
import { DrawerPanel } from './drawer-panel.tsx'
import { FigureCards } from './figures.tsx'
import { OpeningDialog } from './opening-dialog.tsx'
import { RecordTransactionDialog } from './record-transaction-dialog.tsx'
import { SessionHistory } from './session-history.tsx'
import { TransactionTable } from './transaction-table.tsx'
import { useDeskDialog } from './use-desk-dialog.ts'
import { useDeskPage } from './use-desk-page.ts'

/** The drawer with its open session, and the sessions before it. */
export function CashManagementPage({ actor }: { readonly actor: AuthenticatedUser }) {
  const t = useT()
  const { may } = usePermissions(actor)
  const desk = useDeskPage(ipcClient.cash)
  // One value names the open dialog, so two cannot be open at once. The same ends go to all three
  // dialogs.
  const { dialog, openDialog, ends } = useDeskDialog<'open' | 'record' | 'close'>(desk.request.reload)

  // Before the first answer both are undefined, and the parts that need them stay away.
  const { status, report } = desk.request.value ?? {}
  const session = status?.openSession
  // Runs when the session object changes. Once a session is open, the opening has plainly
  // succeeded, so whatever is remembered under its name must not be taken up by the next opening.
  useEffect(() => {
    if (session) forgetUnanswered(OPENING) // the next one is another matter
  }, [session])
  // The opening dialog is mounted throughout, while the one for transactions is keyed by the
  // session and starts afresh with another one. Both that dialog and the closing name the session
  // in their about text, which keeps entries for different sessions apart. The opening has no
  // session id yet and uses a fixed text.
  return (
    <Page>
      <PageHeader title={t(cash.title)} description={t(cash.description)}>
        <RefreshButton request={desk.request} />
        {!session && may('cash.open') && (
          <Button look="primary" onClick={() => openDialog('open')}>
            <Plus />
            {t(cash.openSession)}
          </Button>
        )}
        {session && (may('cash.transact') || may('cash.adjust')) && (
          <Button look="primary" onClick={() => openDialog('record')}>
            <ArrowLeftRight />
            {t(cash.recordTransaction)}
          </Button>
        )}
        {session && may('cash.close') && (
          <Button onClick={() => openDialog('close')}>
            <Lock />
            {t(cash.closeSession)}
          </Button>
        )}
      </PageHeader>
      {desk.error && <Alert>{desk.error}</Alert>}
      {report && (
        <FigureCards
          figures={[
            [cash.openSessions, String(report.openSessionCount)],
            [cash.closedSessions, String(report.closedSessionCount)],
            [cash.totalDeposits, formatMoney(report.totalDeposits)],
            [cash.totalExpenses, formatMoney(report.totalExpenses)],
          ]}
        />
      )}
      {status && <DrawerPanel status={status} />}
      {session && (
        <section className="flex flex-col gap-3">
          <PageHeader isSection title={t(cash.currentSessionTransactions)} />
          <TransactionTable transactions={session.transactions} />
        </section>
      )}
      <SessionHistory desk={desk} />

      <OpeningDialog
        open={dialog === 'open'}
        labels={{ title: cash.openCashSession, amount: cash.openingBalance, submit: cash.openSession }}
        about={OPENING}
        send={(openingBalance, notes, key) => ipcClient.cash.open({ openingBalance, notes }, key)}
        {...ends}
      />
      {session && (
        <RecordTransactionDialog
          key={session.id}
          open={dialog === 'record'}
          mayAdjust={may('cash.adjust')}
          about={`cash transaction ${session.id}`}
          send={(transaction, key) => ipcClient.cash.transact({ ...transaction, sessionId: session.id }, key)}
          {...ends}
        />
      )}
      {/* mounted at each opening, so that the proposed count includes the latest transaction */}
      {session && dialog === 'close' && (
        <ClosingDialog
          open
          labels={CLOSE_LABELS}
          expected={session.currentBalance}
          notes={session.notes}
          about={`cash closing ${session.id}`}
          send={(actualBalance, notes, key) =>
            ipcClient.cash.close({ sessionId: session.id, actualBalance, notes }, key)
          }
          {...ends}
        />
      )}
    </Page>
  )
}

/**
 * Must be the same text in the dialog and in forgetUnanswered, or the effect would forget
 * something else. It can stand below the component because it is read at render, after the module
 * has loaded.
 */
const OPENING = 'cash opening'

/**
 * The expected and actual labels become rows of the closing dialog, keyed by their English text,
 * so those two must differ.
 */
const CLOSE_LABELS = {
  title: cash.closeCashSession,
  expected: cash.expectedBalance,
  actual: cash.actualBalance,
  difference: common.difference,
  counted: cash.countedCash,
  submit: cash.closeSession,
}

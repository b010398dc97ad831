/*
 * Holds the state of the accounting page and ties it to its requests. Tab, report and filter form
 * a question; useRequest loads the accounts, the centers and the view for it, and the answer is
 * shown only while it fits the current view. Changes go through the Books object, which sends them
 * with a key from the latest answer and then reloads.
 */
import { type ReactNode, useState } from 'react'
import { toAuthError } from '#bridge/boundary-errors.ts'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import type { AccountSummary, CostCenterSummary } from '#contract/accounting-results.ts'
import { usePermissions } from '#renderer/access/use-permissions.ts'
import { useDirection } from '#renderer/ui/language.ts'
import { useAction } from '#renderer/ui/use-action.ts'
import { useRequest } from '#renderer/ui/use-request.ts'
import { type Books, type Filter, firstFilter, isHalfTyped, type Task } from './books.ts'
import { REPORTS, type ReportId, TABS, type TabId } from './tabs.ts'

/**
 * Keeps a request from going out at each keystroke while the filter is half typed.
 */
const TYPING_PAUSE_MS = 600
/**
 * Shared constants, so that the lists keep their identity between renders before the first answer.
 */
const NO_ACCOUNTS: readonly AccountSummary[] = []
const NO_CENTERS: readonly CostCenterSummary[] = []

/** What the page asks for and is answered; a change of tab, report or filter loads it anew. */
export function useBooks(actor: AuthenticatedUser) {
  const { may } = usePermissions(actor)
  const [tab, setTab] = useState<TabId>('journal')
  const [report, setReport] = useState<ReportId>('income')
  const [filter, setFilter] = useState(() => firstFilter(new Date()))
  const [task, setTask] = useState<Task>()
  const [notice, setNotice] = useState<ReactNode>()
  const [problem, setProblem] = useState<string>()
  const action = useAction()

  const view = TABS[tab].view ?? REPORTS[report].view
  // The statement balance is left out of the question, so editing it loads nothing, though a load
  // still receives the whole filter.
  const { statementBalance, ...asked } = filter
  // The direction is part of it, so a switch of direction loads anew as well.
  const question = [tab, report, ...Object.values(asked), useDirection()]
  const request = useRequest(
    async () => {
      setProblem(undefined)
      action.clearError()
      // False when the question has changed, true for a reload of the same one, which therefore
      // keeps its notice.
      if (!isAnswered) setNotice(undefined) // it belongs to what was shown before
      const [accounts, centers, shown] = await Promise.all([
        ipcClient.accounting.accounts(),
        ipcClient.accounting.costCenters(),
        view.load(filter),
      ])
      // The view is kept with its answer to tell later whether the two still belong together. The
      // key serves the next change.
      return { accounts, centers, view, shown, nextKey: crypto.randomUUID() }
    },
    question,
    isHalfTyped(filter) ? TYPING_PAUSE_MS : 0,
  )
  const { value, error } = request
  const isAnswered: boolean = request.answered === JSON.stringify(question)
  // what belongs to another question may stay until its answer comes, but not in its place
  const shown = value?.view === view && (isAnswered || !error) ? value.shown : undefined

  const run = (send: () => Promise<unknown>) =>
    action.run(() => {
      setNotice(undefined)
      setProblem(undefined)
      return send()
    })
  // The key stays the same until a reload brings a new answer, so a second try after a plain
  // failure is sent under the same key.
  const change: Books['change'] = send =>
    run(async () => {
      try {
        await send(value?.nextKey ?? crypto.randomUUID())
      } catch (failure) {
        if (toAuthError(failure).isRecorded) await request.reload() // the next press is about what shows then
        // Thrown again so that action.run learns of the failure.
        throw failure
      }
      await request.reload()
    })
  const books: Books = {
    accounts: value?.accounts ?? NO_ACCOUNTS,
    centers: value?.centers ?? NO_CENTERS,
    canPost: may('accounting.post'),
    canManage: may('accounting.manage'),
    filter,
    // Merges into the latest filter, so two edits before a render both count.
    setFilter: (edit: Partial<Filter>) => setFilter(filter => ({ ...filter, ...edit })),
    open(task) {
      setNotice(undefined)
      setTask(task)
    },
    run,
    change,
    isChanging: action.isBusy,
    reload: request.reload,
    showError: setProblem,
    showNotice: setNotice,
  }
  // A problem set by the page goes before an error of an action, and that before one of the
  // request. The request also counts as busy during the typing pause, when the question has
  // neither answer nor error yet.
  return {
    tab,
    setTab,
    report,
    setReport,
    view,
    books,
    task,
    notice,
    setNotice,
    setProblem,
    closeTask: () => setTask(undefined),
    error: problem ?? action.error?.message ?? error,
    shown,
    request: { ...request, value: shown, isBusy: request.isBusy || !(isAnswered || error) },
  }
}

import { createStore } from 'zustand/vanilla'
import { toAuthError } from '#bridge/boundary-errors.ts'
import { localDayOf } from '#common/local-day-of.ts'
import type { DomainErrorPayload } from '#contract/error-payload.ts'
import { useShellStore } from '#renderer/shell/shell-store.ts'
import { currentDirection } from '#renderer/ui/language.ts'
import { forgetUnanswered, unansweredEntries } from '#renderer/ui/send-once.ts'
import { createLineLookUps } from './line-look-ups.ts'
import { emptyDraft, nextDraft, type PurchaseDraft } from './purchase-draft.ts'

/** What the request key of the form's purchase is about. */
export const PURCHASE = 'new purchase'
/** The purchase as it was last sent, if it has no answer yet. */
export const unansweredDraft = () => unansweredEntries<unknown, PurchaseDraft>(PURCHASE)?.fields

interface FormState {
  readonly draft: PurchaseDraft
  /** The purchase is on its way to the service. */
  readonly isSending: boolean
  /** Why it wasn't recorded at the last attempt, or that it was at an earlier one. */
  readonly failure?: DomainErrorPayload
}

export type PurchaseForm = ReturnType<typeof createPurchaseForm>

const today = () => localDayOf(new Date())

/** One invoice that is being typed. What is looked up or read for it can't get into the next one. */
function createPurchaseForm(first: PurchaseDraft) {
  const store = createStore<FormState>(() => ({ draft: first, isSending: false }))
  const { setState } = store
  const change = (edit: Partial<PurchaseDraft>) => setState(({ draft }) => ({ draft: { ...draft, ...edit } }))
  type DateField = 'invoiceDate' | 'receivedAt'
  let proposedDay = today()
  /** The draft with today's date where another was only proposed. */
  function withToday(isProposed: (date: string, field: DateField) => boolean): PurchaseDraft {
    const { draft } = store.getState()
    const dateIn = (field: DateField) => (isProposed(draft[field], field) ? today() : draft[field])
    return { ...draft, invoiceDate: dateIn('invoiceDate'), receivedAt: dateIn('receivedAt') }
  }
  return {
    store,
    lookUps: createLineLookUps(),
    change,
    changeLines: (next: (lines: PurchaseDraft['lines']) => PurchaseDraft['lines']) =>
      setState(({ draft }) => ({ draft: { ...draft, lines: next(draft.lines) } })),

    /**
     * Proposes the new day until there are goods. Dates that were typed stay; those that the form has taken over from
     * the last invoice of a pile go once it is opened on another day.
     */
    renewDates(isOpening: boolean): void {
      if (proposedDay === today() || store.getState().draft.lines.length > 0) return
      change(withToday((date, field) => date === proposedDay || (isOpening && date === first[field])))
      proposedDay = today()
    },
    /** What the next form begins with. This one may have been begun yesterday. */
    nextDraft: () => nextDraft(withToday(date => date === proposedDay)),

    /** Sends it, unless it is on its way already. Meanwhile the form stays, whoever signs in. */
    async send(request: () => Promise<void>): Promise<void> {
      if (store.getState().isSending) return
      setState({ isSending: true, failure: undefined })
      try {
        await request()
      } catch (failure) {
        setState({ failure: toAuthError(failure, currentDirection()) })
      } finally {
        setState({ isSending: false })
      }
    },
  }
}

/** The form and who typed in it. It lasts as long as its page is the current one, also through a sign-in. */
export const purchaseFormStore = createStore<{ readonly form: PurchaseForm; readonly userId?: string }>(
  () => ({
    form: createPurchaseForm(emptyDraft(today())),
  }),
)

/** Call when a user signs in. Whoever comes back finds their entries; anybody else gets what has no answer, or nothing. */
export function startPurchaseOf(userId: string): void {
  const { form, userId: lastUserId } = purchaseFormStore.getState()
  const { draft, isSending, failure } = form.store.getState()
  const unanswered = unansweredDraft()
  const stays = userId === lastUserId || isSending || draft === unanswered
  // the end of a session is no longer a reason
  if (!failure?.isRecorded) form.store.setState({ failure: undefined })
  form.lookUps.forgetReasons()
  purchaseFormStore.setState({
    userId,
    form: stays ? form : createPurchaseForm(unanswered ?? emptyDraft(today())),
  })
}

/** Call when the page closes. At the end of a session it is still the current one, and its user will come back. */
export function leavePurchases(): void {
  const { isSending } = purchaseFormStore.getState().form.store.getState()
  if (useShellStore.getState().currentRouteId === 'purchases' || isSending || unansweredDraft()) return
  purchaseFormStore.setState({ form: createPurchaseForm(emptyDraft(today())) })
}

/** Call once the purchase is recorded, or given up. */
export function startNextPurchase(): void {
  forgetUnanswered(PURCHASE)
  purchaseFormStore.setState({ form: createPurchaseForm(purchaseFormStore.getState().form.nextDraft()) })
}

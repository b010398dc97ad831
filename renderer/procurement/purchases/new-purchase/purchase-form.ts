import { createStore } from 'zustand/vanilla'
import { toAuthError } from '#bridge/boundary-errors.ts'
import { localDayOf } from '#common/local-day-of.ts'
import type { DomainErrorPayload } from '#contract/error-payload.ts'
import { currentDirection } from '#renderer/ui/language.ts'
import { forgetUnanswered, unansweredEntries } from '#renderer/ui/send-once.ts'
import { createLineLookUps } from './line-look-ups.ts'
import { emptyDraft, hasEntries, nextDraft, type PurchaseDraft } from './purchase-draft.ts'

/** What the request key of the form's purchase is about. */
export const PURCHASE = 'new purchase'
/** The purchase as it was last sent, if it has no answer yet. */
export const unansweredDraft = () => unansweredEntries<unknown, PurchaseDraft>(PURCHASE)?.fields

interface FormState {
  readonly draft: PurchaseDraft
  /** On which day its dates were proposed; empty when the page has been left since. */
  readonly datedOn: string
  /** The purchase is on its way to the service. */
  readonly isSending: boolean
  /** Why it wasn't recorded at the last attempt, or that it was at an earlier one. */
  readonly failure?: DomainErrorPayload
}

export type PurchaseForm = ReturnType<typeof createPurchaseForm>

const today = () => localDayOf(new Date())

/** One invoice that is being typed. What is looked up or read for it can't get into the next one. */
function createPurchaseForm(draft: PurchaseDraft) {
  const store = createStore<FormState>(() => ({ draft, datedOn: today(), isSending: false }))
  const { setState } = store
  return {
    store,
    lookUps: createLineLookUps(),
    change: (edit: Partial<PurchaseDraft>) => setState(({ draft }) => ({ draft: { ...draft, ...edit } })),
    changeLines: (next: (lines: PurchaseDraft['lines']) => PurchaseDraft['lines']) =>
      setState(({ draft }) => ({ draft: { ...draft, lines: next(draft.lines) } })),

    /** Call when the form opens. The page may have been opened days ago. */
    renewDates(): void {
      const { draft, datedOn } = store.getState()
      const day = today()
      if (datedOn === day || hasEntries(draft)) return
      setState({ draft: { ...draft, invoiceDate: day, receivedAt: day }, datedOn: day })
    },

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

/** The form and who typed in it. It outlives the page and a sign-in, not a reload. */
export const purchaseFormStore = createStore<{ readonly form: PurchaseForm; readonly userId?: string }>(
  () => ({
    form: createPurchaseForm(emptyDraft(today())),
  }),
)

/** Call when a user signs in. Whoever comes back finds their entries; anybody else gets what has no answer, or nothing. */
export function startPurchaseOf(userId: string): void {
  const { form, userId: lastUserId } = purchaseFormStore.getState()
  const { isSending, failure } = form.store.getState()
  const stays = userId === lastUserId || isSending
  // the end of a session is no longer a reason
  if (!failure?.isRecorded) form.store.setState({ failure: undefined })
  form.lookUps.forgetReasons()
  purchaseFormStore.setState({
    userId,
    form: stays ? form : createPurchaseForm(unansweredDraft() ?? emptyDraft(today())),
  })
}

/** Call when the page opens: only while it stays open does a pile of invoices keep its dates. */
export const startPile = () => purchaseFormStore.getState().form.store.setState({ datedOn: '' })

/** Call once the purchase is recorded, or given up. */
export function startNextPurchase(): void {
  forgetUnanswered(PURCHASE)
  const { draft } = purchaseFormStore.getState().form.store.getState()
  purchaseFormStore.setState({ form: createPurchaseForm(nextDraft(draft)) })
}

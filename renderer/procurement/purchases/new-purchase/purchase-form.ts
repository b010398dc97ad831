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
function createPurchaseForm(draft: PurchaseDraft) {
  const store = createStore<FormState>(() => ({ draft, isSending: false }))
  const { setState } = store
  const change = (edit: Partial<PurchaseDraft>) => setState(({ draft }) => ({ draft: { ...draft, ...edit } }))
  // a pile of invoices begins with the dates of the last one
  let proposed: Pick<PurchaseDraft, 'invoiceDate' | 'receivedAt'> = draft
  let proposedOn = today()
  return {
    store,
    lookUps: createLineLookUps(),
    change,
    changeLines: (next: (lines: PurchaseDraft['lines']) => PurchaseDraft['lines']) =>
      setState(({ draft }) => ({ draft: { ...draft, lines: next(draft.lines) } })),

    /** Proposes the new day, unless goods were entered or another date was typed. The page may stay open for days. */
    renewDates(): void {
      const { draft } = store.getState()
      const day = today()
      if (proposedOn === day || draft.lines.length > 0) return
      const renewed = (field: keyof typeof proposed) =>
        draft[field] === proposed[field] ? day : draft[field]
      change({ invoiceDate: renewed('invoiceDate'), receivedAt: renewed('receivedAt') })
      proposed = { invoiceDate: day, receivedAt: day }
      proposedOn = day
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

/** The form and who typed in it. It lasts as long as its page is the current one, also through a sign-in. */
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

/** Call when the page closes. At the end of a session it is still the current one, and its user will come back. */
export function leavePurchases(): void {
  const { isSending } = purchaseFormStore.getState().form.store.getState()
  if (useShellStore.getState().currentRouteId === 'purchases' || isSending || unansweredDraft()) return
  purchaseFormStore.setState({ form: createPurchaseForm(emptyDraft(today())) })
}

/** Call once the purchase is recorded, or given up. */
export function startNextPurchase(): void {
  forgetUnanswered(PURCHASE)
  const { draft } = purchaseFormStore.getState().form.store.getState()
  purchaseFormStore.setState({ form: createPurchaseForm(nextDraft(draft)) })
}

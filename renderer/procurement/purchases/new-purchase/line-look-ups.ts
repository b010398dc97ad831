import { createStore } from 'zustand/vanilla'
import { createLookUpQueue, UNSEEN_MS } from '#renderer/sales/cart/use-look-ups.ts'
import type { Label } from '#renderer/ui/language.ts'
import { pause } from '#renderer/ui/pause.ts'
import { refusalLabel } from '#renderer/ui/refusal-text.ts'
import type { BoughtProduct } from './purchase-draft.ts'

/** A scanned code or an entered search that added nothing. */
interface Miss {
  readonly text: string
  /** Absent if there was an answer. */
  readonly failure?: Label
  /** Since when the user can have seen it. */
  readonly shownAt: number
}

interface LineLookUps {
  /** They stay until they are added or dismissed. */
  readonly missed: readonly Miss[]
  /** The one that the search field itself shows. */
  readonly inSearch?: Miss
  /** The form is to be recorded as soon as nothing is looked up any more. */
  readonly isWaiting: boolean
  /** A look-up takes longer than usual. */
  readonly isBusy: boolean
}

interface Entry {
  /** A scanned code, or the text of a search. */
  readonly text: string
  /** Only a single product is added: of several, the user hasn't seen any. */
  readonly asked: Promise<readonly BoughtProduct[]>
  readonly add: (product: BoughtProduct) => void
  /** Whether another answer stands for this one, should it hold no product. */
  readonly isRepeated?: () => boolean
  /** Shows in the search field that nothing was added; false if the user has left it. */
  readonly showInSearch?: (matchCount: number) => boolean
  /** Called once it is named above the lines instead. */
  readonly onMissed?: () => void
}

/** Whoever types a number strikes its next digit sooner. */
const DIGIT_GAP_MS = 500

export type LookUpsOfLines = ReturnType<typeof createLineLookUps>

/** Keeps what is scanned or searched for in its order, and the invoice from being recorded without it. */
export function createLineLookUps() {
  const store = createStore<LineLookUps>(() => ({ missed: [], isWaiting: false, isBusy: false }))
  const { getState, setState } = store
  const { inTurn, afterAll } = createLookUpQueue(isBusy => setState({ isBusy }))
  let latestKeys = Promise.resolve()

  const clearSearch = () => setState({ inSearch: undefined })
  const keep = (miss: Miss) => setState(({ missed }) => ({ missed: [...missed, miss] }))

  /** Entered again, or found after all. Of two equal cartons, the second says nothing of the first. */
  function settle(text: string, enteredAt = performance.now()): void {
    const { missed } = getState()
    const index = missed.findIndex(miss => miss.text === text && miss.shownAt < enteredAt)
    if (index >= 0) setState({ missed: missed.toSpliced(index, 1) })
  }

  /** Names what the search field showed, once that is no longer in sight. */
  function leaveSearch(): void {
    const { inSearch } = getState()
    if (inSearch) keep({ ...inSearch, shownAt: performance.now() })
    clearSearch()
  }

  /** In the middle of a scan, an answer would move the focus, or change the field that the scan puts back. */
  async function keysOver(): Promise<void> {
    let keys: Promise<void> | undefined
    while (keys !== latestKeys) {
      keys = latestKeys
      await keys
    }
  }

  function enter({ text, asked, add, isRepeated, showInSearch, onMissed }: Entry): void {
    const enteredAt = performance.now()
    const answered = Promise.allSettled([asked])
    inTurn(async () => {
      const [answer] = await answered
      await keysOver()
      settle(text, enteredAt)
      const matches = answer.status === 'fulfilled' ? answer.value : []
      const [first, second] = matches
      if (first && !second) return add(first)
      if (isRepeated?.()) return
      const failure = answer.status === 'rejected' ? refusalLabel(answer.reason) : undefined
      const miss = { text, failure, shownAt: performance.now() }
      // a list of matches waits for a choice, however long it is in sight
      if (showInSearch?.(matches.length))
        return setState({ inSearch: second ? { ...miss, shownAt: Number.POSITIVE_INFINITY } : miss })
      keep(miss)
      onMissed?.()
    })
  }

  /**
   * Records the form once everything entered has its answer, so also what is entered meanwhile. What added nothing
   * has to be seen first; then it is the user's to decide.
   */
  function recordAfterAll(record: () => void): void {
    const pressedAt = performance.now()
    const isUnseen = ({ shownAt }: Miss) => pressedAt < shownAt + UNSEEN_MS
    setState({ isWaiting: true })
    afterAll(() => {
      const { isWaiting, inSearch } = getState()
      if (!isWaiting) return
      setState({ isWaiting: false })
      if (inSearch && isUnseen(inSearch)) leaveSearch()
      if (!getState().missed.some(isUnseen)) record()
    })
  }

  const forgetReasons = () =>
    setState(({ missed }) => ({ missed: missed.map(miss => ({ ...miss, failure: undefined })) }))

  /** For a form that is closed meanwhile. */
  const stopWaiting = () => setState({ isWaiting: false })

  return {
    store,
    /**
     * For keys that may be a scan. Meanwhile, answers wait. After a digit of a quantity that is typed before its goods
     * are there, they also wait for the next one, or 12 would become 2.
     */
    waitForKeys(over: Promise<void>, wasQuantity = () => false): void {
      latestKeys = over.then(() => (wasQuantity() ? pause(DIGIT_GAP_MS) : undefined))
    },
    keysOver,
    enter,
    settle,
    recordAfterAll,
    stopWaiting,
    /** For files that are read. A failure is told beside them, and has to be seen first as well. */
    waitFor: (reading: Promise<unknown>) => inTurn(() => reading.then(() => {}, stopWaiting)),
    clearSearch,
    leaveSearch,
    forgetReasons,
    clearMissed: () => setState({ missed: [] }),
  }
}

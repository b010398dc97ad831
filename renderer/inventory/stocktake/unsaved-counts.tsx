/*
 * Watches the shared count sheet for failed counts of one stocktake, and offers to send its counts
 * again through the sheet's own `saveAll`.
 */
import { useStore } from 'zustand'
import { useShallow } from 'zustand/shallow'
import { Alert } from '#renderer/ui/alert.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { fill, useT } from '#renderer/ui/language.ts'
import { refusalText } from '#renderer/ui/refusal-text.ts'
import { failedCounts } from './count-sheet.ts'
import { counting } from './stocktake-labels.ts'
import { countSheet } from './use-stocktakes.ts'

interface UnsavedCountsProps {
  readonly stocktakeId: string
}

/** Says how many counts could not be saved, and why the first was not. */
export function UnsavedCounts({ stocktakeId }: UnsavedCountsProps) {
  const t = useT()
  // Compared item by item, so a change elsewhere in the sheet that leaves the same failures
  // doesn't render this again.
  const failed = useStore(
    countSheet.store,
    useShallow(counts => failedCounts(counts, stocktakeId)),
  )
  const [first] = failed
  // With no failure there is no first one, and the alert takes up no room.
  if (!first) return null
  return (
    <Alert>
      {fill(t(counting.unsavedCounts), { count: failed.length })} · <bdi>{first.line.productName}</bdi>:{' '}
      <bdi>{refusalText(first.failure)}</bdi>{' '}
      <button
        type="button"
        className="font-semibold underline"
        onClick={() => countSheet.saveAll(stocktakeId)}
      >
        {t(common.retry)}
      </button>
    </Alert>
  )
}

/*
 * Completing first saves the counts still held in the count sheet, then closes the stocktake and
 * reloads the page's data; cancelling closes it without saving them and reloads too. Both run
 * through the page's shared `changing` action, so while either one runs both buttons are disabled.
 * Cancelling asks first only if there is a count to lose.
 */
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { Button } from '#renderer/ui/button.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { ConfirmActionDialog } from '#renderer/ui/confirm-action-dialog.tsx'
import { useT } from '#renderer/ui/language.ts'
import { inventory } from '../inventory-labels.ts'
import type { InventoryPage } from '../use-inventory.ts'
import { failedCounts } from './count-sheet.ts'
import { counting } from './stocktake-labels.ts'
import { type ActiveStocktake, countSheet } from './use-stocktakes.ts'

interface StocktakeButtonsProps {
  readonly stocktake: ActiveStocktake
  readonly page: InventoryPage
}

/** The two ways to close the open stocktake. Mounted for each anew, as it is completed under one key. */
export function StocktakeButtons({ stocktake: { id, lines }, page }: StocktakeButtonsProps) {
  const t = useT()
  const { changing, load } = page
  const [isAsking, setAsking] = useState(false)
  // Kept for the life of the mount, so a second press after a lost answer sends the same key
  // again.
  const [key] = useState(() => crypto.randomUUID())
  const complete = () =>
    changing.run(async () => {
      // Must come before completion, since a completed stocktake takes no more counts; if any
      // count fails, completion is not attempted.
      const isSaved = await countSheet.saveAll(id)
      if (isSaved) await ipcClient.inventory.completeStocktake(id, key)
      await load()
      // it may have been completed before, without an answer, and then takes no more counts
      if (!isSaved) throw failedCounts(countSheet.store.getState(), id)[0]?.failure
    })
  function cancel() {
    setAsking(false)
    changing.run(async () => {
      await ipcClient.inventory.cancelStocktake(id)
      await load()
    })
  }
  // Null means uncounted, so a line counted as 0 still asks. The sheet is read at the click
  // because the loaded lines may lack its counts.
  const hasCounts = () =>
    lines.some(line => line.countedQty !== null || countSheet.store.getState().has(line.id))
  return (
    <div className="flex gap-2">
      <Button disabled={changing.isBusy} onClick={() => (hasCounts() ? setAsking(true) : cancel())}>
        {t(common.cancel)}
      </Button>
      <Button look="primary" disabled={changing.isBusy} onClick={complete}>
        {t(inventory.completeStocktake)}
      </Button>
      <ConfirmActionDialog
        destructive
        open={isAsking}
        title={t(counting.cancelTitle)}
        description={t(counting.cancelWarning)}
        actionLabel={t(counting.cancelStocktake)}
        onOpenChange={setAsking}
        onConfirm={cancel}
      />
    </div>
  )
}

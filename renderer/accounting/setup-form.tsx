/*
 * Shows the form that starts the books, or a plain notice to someone who may not manage them.
 * Submitting the form only opens a question that repeats both amounts; the request goes out once
 * that is confirmed. Whatever comes of the request, reload runs afterwards, and it is up to the
 * parent to show the books if they are there. An error appears within the question, which stays
 * open for another try until it is closed.
 */
import { BookOpen } from 'lucide-react'
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { formatMoney } from '#common/format-money.ts'
import { isAmountInRange } from '#renderer/ui/amount-limit.ts'
import { Button } from '#renderer/ui/button.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { ConfirmActionDialog } from '#renderer/ui/confirm-action-dialog.tsx'
import { AmountField } from '#renderer/ui/form-fields.tsx'
import { fill, useT } from '#renderer/ui/language.ts'
import { Card } from '#renderer/ui/page.tsx'
import { useAction } from '#renderer/ui/use-action.ts'
import { accounting } from './accounting-labels.ts'

interface SetupFormProps {
  /**
   * Without this, neither the fields nor the button are rendered.
   */
  readonly canManage: boolean
  /** Looks whether there are books now. */
  readonly reload: () => Promise<void>
}

/** Starts the books with the money that the shop holds; seen once. */
export function SetupForm({ canManage, reload }: SetupFormProps) {
  const t = useT()
  // What run is given settles only after reload has settled too, because finally waits for the
  // promise that reload returns.
  const { isBusy, error, run, clearError } = useAction()
  const [isAsking, setAsking] = useState(false)
  // Kept as text, so that a half-typed amount stays as it was typed.
  const [openingCash, setOpeningCash] = useState('0')
  const [openingBank, setOpeningBank] = useState('0')
  // An emptied field gives 0, as Number('') does, so it means no money. The amounts are in riyals,
  // not in cents: '1500.50' is sent as 1500.5, and formatMoney takes it without fromCents.
  const amounts = { openingCash: Number(openingCash), openingBank: Number(openingBank) }
  // Both amounts must be in range, or the button stays disabled.
  const canStart = Object.values(amounts).every(isAmountInRange)
  // after a lost answer too, the books may be there
  const start = () => run(() => ipcClient.accounting.enable(amounts).finally(reload))
  return (
    <div className="flex grow items-center justify-center">
      <Card className="w-full max-w-xl p-8">
        <h2 className="mb-3 flex items-center gap-4 text-title font-semibold">
          <span className="rounded-full bg-accent-soft p-3.5 text-accent-text" aria-hidden>
            <BookOpen className="size-6" />
          </span>
          {t(accounting.setupTitle)}
        </h2>
        {canManage ? (
          <form
            className="flex flex-col gap-5"
            onSubmit={event => {
              // Otherwise the browser would submit the form itself and load the page anew.
              event.preventDefault()
              // Clears the message of an earlier try before the question opens again.
              clearError()
              setAsking(true)
            }}
          >
            <p className="text-quiet">{t(accounting.setupBody)}</p>
            <div className="grid grid-cols-2 gap-4">
              <AmountField
                label={t(accounting.openingCash)}
                value={openingCash}
                onValueChange={setOpeningCash}
              />
              <AmountField
                label={t(accounting.openingBank)}
                value={openingBank}
                onValueChange={setOpeningBank}
              />
            </div>
            <Button type="submit" look="primary" size="large" disabled={!canStart}>
              {t(accounting.enable)}
            </Button>
            <ConfirmActionDialog
              open={isAsking}
              title={t(accounting.setupTitle)}
              description={fill(t(accounting.enableQuestion), {
                cash: formatMoney(amounts.openingCash),
                bank: formatMoney(amounts.openingBank),
              })}
              actionLabel={t(accounting.enable)}
              busyLabel={t(common.processing)}
              isSubmitting={isBusy}
              error={error?.message}
              onOpenChange={setAsking}
              onConfirm={start}
            />
          </form>
        ) : (
          <p className="text-quiet">
            {t(accounting.notEnabled)} {t(accounting.needManage)}
          </p>
        )}
      </Card>
    </div>
  )
}

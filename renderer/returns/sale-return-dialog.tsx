/*
 * Quotes a refund while quantities are typed, then sends the return. Typed quantities become
 * lines, the lines ask for a quote, and the quote supplies the returnable quantities, the refund
 * methods and the summary. An answer can lag behind the typing, so isQuoted tells whether it fits
 * the present lines, and sending depends on that unless a method was picked.
 */
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { refusal } from '#contract/domain-error.ts'
import type { SaleRefundMethod, SaleReturnQuote } from '#contract/sale-corrections.ts'
import type { SafeSaleSummary } from '#contract/sale-record.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { Field } from '#renderer/ui/field.tsx'
import { FormDialog } from '#renderer/ui/form-dialog.tsx'
import { TextField } from '#renderer/ui/form-fields.tsx'
import { useT } from '#renderer/ui/language.ts'
import { Select } from '#renderer/ui/select.tsx'
import { TYPING_PAUSE_MS, useRequest } from '#renderer/ui/use-request.ts'
import { RefundSummary } from './refund-summary.tsx'
import { chosenLines, linesToReturn, type TypedQuantities } from './return-draft.ts'
import { ReturnLineEditor } from './return-line-editor.tsx'
import { returnsLabels } from './returns-labels.ts'

interface SaleReturnDialogProps {
  readonly sale: SafeSaleSummary
  readonly onClose: () => void
  /** Gets the credit note. */
  readonly onReturned: (note: SafeSaleSummary) => void
  /** When a return may have been recorded without an answer. */
  readonly closeAndReload: () => void
}

const REFUNDS = { cash: common.cash, card: common.card, credit: returnsLabels.creditBalance }

/**
 * Used until a quote arrives. It has no returnable quantities, so those of the lines are undefined
 * until then, not zero.
 */
const NOT_QUOTED: Partial<SaleReturnQuote> & Pick<SaleReturnQuote, 'refundMethod' | 'refundMethods'> = {
  refundMethod: 'cash',
  refundMethods: ['cash', 'card'],
}

/** Takes goods of a sale back and refunds them. Mounted only while open, so it starts empty for each sale. */
export function SaleReturnDialog({ sale, onClose, onReturned, closeAndReload }: SaleReturnDialogProps) {
  const t = useT()
  const [typed, setTyped] = useState<TypedQuantities>({})
  const [reason, setReason] = useState('')
  const [chosenMethod, setChosenMethod] = useState<SaleRefundMethod>()

  const lines = chosenLines(sale.lines, typed)
  // The lines are computed anew on each render; as text they compare by content, so typing a
  // reason asks for no new quote.
  const chosen = JSON.stringify(lines)
  // Asked even without lines, and then with no pause: that answer can bring the returnable
  // quantities and methods before anything is typed.
  const quote = useRequest(
    () => ipcClient.sales.quoteReturn({ originalSaleId: sale.id, lines }),
    [chosen],
    lines.length > 0 ? TYPING_PAUSE_MS : 0,
  )
  // The value may still be that of earlier lines, so the dependencies it answered are compared
  // with the present ones.
  const isQuoted = !quote.error && quote.answered === JSON.stringify([chosen])
  const { refundMethod: proposed, refundMethods, returnable } = quote.value ?? NOT_QUOTED
  // A pick counts only while it is offered. With credit picked and a new quote of cash and card,
  // the proposed method applies; the pick is kept and counts again if credit comes back.
  const isChosen = chosenMethod !== undefined && refundMethods.includes(chosenMethod)
  const refundMethod = isChosen ? chosenMethod : proposed
  // Looked up by product, so two lines of the same product get the same figure.
  const soldLines = sale.lines.map(line => ({ ...line, returnableQuantity: returnable?.[line.productId] }))

  function send(key: string) {
    const lines = linesToReturn(sale.lines, typed, {
      invalid: returnsLabels.quantityInvalid,
      none: returnsLabels.selectLineToReturn,
    })
    if (!reason.trim()) throw refusal(returnsLabels.returnReasonRequired)
    // The method shown may be a mere default, so sending needs a quote for these very lines or a
    // method picked by hand. The reload gives a failed quote another try.
    if (!isQuoted && !isChosen) {
      void quote.reload()
      throw refusal(returnsLabels.refundUnseen)
    }
    const request = { originalSaleId: sale.id, lines, reason: reason.trim(), refundMethod, owedFirst: true }
    return ipcClient.sales.createReturn(request, key)
  }
  return (
    <FormDialog
      size="large"
      title={`${t(returnsLabels.salesReturnTitle)} ${sale.invoiceNumber ?? '—'}`}
      submitLabel={t(returnsLabels.createReturn)}
      busyLabel={t(common.processing)}
      about={`return ${sale.id}`}
      send={send}
      onSent={onReturned}
      onClose={onClose}
      closeAndReload={closeAndReload}
    >
      <ReturnLineEditor lines={soldLines} typed={typed} onTypedChange={setTyped} />
      <div className="grid gap-4 sm:grid-cols-[1fr_15rem]">
        <TextField
          label={t(common.reason)}
          maxLength={240}
          isRequired
          value={reason}
          onValueChange={setReason}
        />
        <Field label={t(returnsLabels.refundMethod)}>
          {control => (
            <Select
              {...control}
              options={refundMethods.map(value => ({ value, text: t(REFUNDS[value]) }))}
              value={refundMethod}
              onValueChange={setChosenMethod}
            />
          )}
        </Field>
      </div>
      {quote.error && <Alert>{quote.error}</Alert>}
      <RefundSummary quote={quote.value} isCurrent={isQuoted} method={refundMethod} />
    </FormDialog>
  )
}

import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { refusal } from '#contract/domain-error.ts'
import type { SaleRefundMethod } from '#contract/sale-corrections.ts'
import type { SafeSaleSummary } from '#contract/sale-record.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { Field } from '#renderer/ui/field.tsx'
import { FormDialog } from '#renderer/ui/form-dialog.tsx'
import { TextField } from '#renderer/ui/form-fields.tsx'
import { useT } from '#renderer/ui/language.ts'
import { Select } from '#renderer/ui/select.tsx'
import { linesToReturn, type TypedQuantities } from './return-draft.ts'
import { ReturnLineEditor } from './return-line-editor.tsx'
import { returnsLabels } from './returns-labels.ts'

interface SaleReturnDialogProps {
  readonly sale: SafeSaleSummary
  readonly onClose: () => void
  readonly onReturned: () => void
}

const REFUNDS = { cash: common.cash, card: common.card, credit: returnsLabels.creditBalance }

/** Takes goods of a sale back and refunds them. Mounted only while open, so it starts empty for each sale. */
export function SaleReturnDialog({ sale, onClose, onReturned }: SaleReturnDialogProps) {
  const t = useT()
  const isOnAccount = sale.saleType === 'credit' && sale.customer !== null
  const methods: readonly SaleRefundMethod[] = isOnAccount ? ['cash', 'card', 'credit'] : ['cash', 'card']
  const [typed, setTyped] = useState<TypedQuantities>({})
  const [reason, setReason] = useState('')
  const [refundMethod, setRefundMethod] = useState<SaleRefundMethod>(isOnAccount ? 'credit' : 'cash')
  function send(key: string) {
    const lines = linesToReturn(sale.lines, typed, {
      invalid: returnsLabels.quantityInvalid,
      none: returnsLabels.selectLineToReturn,
    })
    if (!reason.trim()) throw refusal(returnsLabels.returnReasonRequired)
    const request = { originalSaleId: sale.id, lines, reason: reason.trim(), refundMethod }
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
      closeAndReload={onReturned}
    >
      <ReturnLineEditor lines={sale.lines} typed={typed} onTypedChange={setTyped} />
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
              options={methods.map(value => ({ value, text: t(REFUNDS[value]) }))}
              value={refundMethod}
              onValueChange={setRefundMethod}
            />
          )}
        </Field>
      </div>
    </FormDialog>
  )
}

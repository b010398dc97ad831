/*
 * Creates a supplier, or edits the one it is given, with the full supplier form. An edit is merged
 * over a freshly fetched copy before it is sent, so work saved elsewhere in the meantime is kept.
 */
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { CreateSupplierInput, SafeSupplierSummary } from '#contract/suppliers.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { useSent } from '#renderer/ui/use-sent.ts'
import { suppliers } from '../supplier-labels.ts'
import { draftOf, draftOver, inputOf, type SupplierDraft } from './supplier-draft.ts'
import { SupplierForm } from './supplier-form.tsx'

interface SupplierFormDialogProps {
  /** The supplier to edit; without one, a new supplier is created. */
  readonly supplier?: SafeSupplierSummary
  readonly onClose: () => void
  /**
   * Also runs when the form is closed after something was sent, because the caller's list may then
   * be out of date.
   */
  readonly onChanged: () => void
}

export function SupplierFormDialog({ supplier, onClose, onChanged }: SupplierFormDialogProps) {
  const [draft, setDraft] = useState(() => draftOf(supplier))
  const { sent, sending } = useSent<SupplierDraft>()
  async function send(input: CreateSupplierInput) {
    if (!supplier) return sending(draft, ipcClient.suppliers.create(input))
    // If the form opened with phone 0501, another page stored 0502 and the user typed just an
    // e-mail address, the update carries 0502 and the new address.
    const latest = draftOver(supplier, sent, draft, await ipcClient.suppliers.get(supplier.id))
    // `input` is left unused here, as it was built from the draft alone. What gets recorded is
    // `draft` and not `latest`, since `draftOver` compares entries with entries.
    return sending(draft, ipcClient.suppliers.update({ supplierId: supplier.id, ...inputOf(latest) }))
  }
  return (
    <SupplierForm
      title={supplier ? suppliers.editSupplier : suppliers.createSupplier}
      submitLabel={supplier ? common.save : common.create}
      draft={draft}
      setDraft={setDraft}
      send={send}
      onSent={onChanged}
      onClose={sent.length > 0 ? onChanged : onClose}
    />
  )
}

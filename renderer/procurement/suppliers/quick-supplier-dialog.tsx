/*
 * Lets a user add a supplier from the purchases screen through the short form of `SupplierForm`.
 * The draft is kept here rather than in the form, which is unmounted whenever `open` is false.
 */
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { SafeSupplierSummary } from '#contract/suppliers.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { purchases } from '../purchase-labels.ts'
import { draftOf } from './supplier-draft.ts'
import { SupplierForm } from './supplier-form.tsx'

interface QuickSupplierDialogProps {
  readonly open: boolean
  readonly onOpenChange: (open: boolean) => void
  /** The caller closes the dialog. */
  readonly onCreated: (supplier: SafeSupplierSummary) => void
}

/** Creates a supplier from the purchases screen. Mounted with that screen, so closing keeps what was typed. */
export function QuickSupplierDialog({ open, onOpenChange, onCreated }: QuickSupplierDialogProps) {
  // This hook has to stay above the early return, because React needs the same hooks on every
  // render, open or closed.
  const [draft, setDraft] = useState(() => draftOf())
  if (!open) return null
  return (
    <SupplierForm
      isQuick
      title={purchases.createSupplier}
      submitLabel={common.create}
      draft={draft}
      setDraft={setDraft}
      send={input => ipcClient.suppliers.create(input)}
      onSent={supplier => {
        // Since the draft outlives closing, the next opening would otherwise show the supplier
        // just created.
        setDraft(draftOf())
        onCreated(supplier)
      }}
      onClose={() => onOpenChange(false)}
    />
  )
}

/*
 * Holds which printing dialogs are open and returns the dialogs together with the functions that
 * open them. The caller has to render `dialogs`, or opening changes the state with nothing to see.
 * Separate permissions govern opening, printing and changing the settings.
 */
import { useState } from 'react'
import type { PermissionKey } from '#contract/permissions.ts'
import { PrinterSettingsDialog } from './printer-settings-dialog.tsx'
import { ReceiptPreviewDialog } from './receipt-preview-dialog.tsx'

interface RegisterPrintingProps {
  readonly may: (permission: PermissionKey) => boolean
  readonly showError: (message: string) => void
  /** Places the focus: a dialog gives it back to where it was. */
  readonly beforeOpening?: () => void
}

/** A register's printer settings and receipt preview. Their openers are absent without the permission. */
export function useRegisterPrinting({ may, showError, beforeOpening }: RegisterPrintingProps) {
  const [previewedId, setPreviewedId] = useState<string>()
  const [isInSettings, setInSettings] = useState(false)
  // beforeOpening has to run before the state changes, since the dialog later returns the focus to
  // where it was on opening.
  function openSettings() {
    beforeOpening?.()
    setInSettings(true)
  }
  function openPreview(saleId: string) {
    beforeOpening?.()
    setPreviewedId(saleId)
  }
  const canPrint = may('printing.print')
  // The preview stays mounted without a sale, which keeps its chosen format. The settings are
  // mounted only while open, so each opening loads them afresh and without old edits.
  const dialogs = (
    <>
      <ReceiptPreviewDialog
        saleId={previewedId}
        canPrint={canPrint}
        onClose={() => setPreviewedId(undefined)}
        onLateFailure={showError}
      />
      {isInSettings && (
        <PrinterSettingsDialog
          canManage={may('printing.manage')}
          onClose={() => setInSettings(false)}
          onLateFailure={showError}
        />
      )}
    </>
  )
  return {
    isOpen: isInSettings || previewedId !== undefined,
    openSettings: may('printing.read') ? openSettings : undefined,
    lastSaleActions: { canPrint, onPreview: may('printing.read') ? openPreview : undefined, showError },
    dialogs,
  }
}

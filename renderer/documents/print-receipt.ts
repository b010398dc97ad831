import { ipcClient } from '#bridge/ipc-client.ts'
import type { ReceiptFormat } from '#contract/printing.ts'
import { settlePrintFailure } from '#renderer/sales/cart/notices.ts'
import { currentDirection, type Label } from '#renderer/ui/language.ts'
import { refusalLabel } from '#renderer/ui/refusal-text.ts'

/** Prints in the screen's language; without a format, in the one that the print settings name. */
export async function printReceipt(saleId: string, format?: ReceiptFormat) {
  const printed = await ipcClient.printing.printReceipt({ saleId, format, direction: currentDirection() })
  settlePrintFailure(saleId)
  return printed
}

/**
 * Prints a completed sale if the print settings ask for it. It returns at once and never throws: the sale
 * stands and the next one begins, whatever the printer does.
 */
export function printAutomatically(saleId: string, showError: (reason: Label) => void): void {
  ipcClient.printing
    .getConfig()
    .then(({ settings }) => (settings.autoPrintOnComplete ? printReceipt(saleId) : undefined))
    .catch((failure: unknown) => showError(refusalLabel(failure)))
}

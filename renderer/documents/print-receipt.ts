import { ipcClient } from '#bridge/ipc-client.ts'
import type { ReceiptFormat } from '#contract/printing.ts'
import { currentDirection } from '#renderer/ui/language.ts'
import { refusalText } from '#renderer/ui/refusal-text.ts'

/** Prints in the screen's language; without a format, in the one that the print settings name. */
export const printReceipt = (saleId: string, format?: ReceiptFormat) =>
  ipcClient.printing.printReceipt({ saleId, format, direction: currentDirection() })

/**
 * Prints a completed sale if the print settings ask for it. It returns at once and never throws: the sale
 * stands and the next one begins, whatever the printer does.
 */
export function printAutomatically(saleId: string, showError: (message: string) => void): void {
  ipcClient.printing
    .getConfig()
    .then(({ settings }) => (settings.autoPrintOnComplete ? printReceipt(saleId) : undefined))
    .catch((failure: unknown) => showError(refusalText(failure)))
}

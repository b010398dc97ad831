import { LoaderCircle } from 'lucide-react'
import { Button } from '#renderer/ui/button.tsx'
import { type Label, useT } from '#renderer/ui/language.ts'
import { refusalText } from '#renderer/ui/refusal-text.ts'
import { useAction } from '#renderer/ui/use-action.ts'
import { printReceipt } from './print-receipt.ts'
import { printing } from './printing-labels.ts'

interface ReprintButtonProps {
  readonly saleId: string
  /** For a document that may not have been printed yet. */
  readonly label?: Label
  readonly onPress?: () => void
  readonly showError: (message: string) => void
}

/** Prints a sale's receipt again; a double click prints it once. */
export function ReprintButton({ saleId, label = printing.reprint, onPress, showError }: ReprintButtonProps) {
  const t = useT()
  const { isBusy, run } = useAction()
  const reprint = () =>
    run(() => {
      onPress?.()
      return printReceipt(saleId).catch((failure: unknown) => showError(refusalText(failure)))
    })
  return (
    <Button size="small" disabled={isBusy} onClick={reprint}>
      {isBusy && <LoaderCircle className="animate-spin" />}
      {t(label)}
    </Button>
  )
}

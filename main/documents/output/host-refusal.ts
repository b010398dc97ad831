import { type AuthDomainError, refusal } from '#contract/domain-error.ts'
import { fileMessages } from '#contract/messages/file-messages.ts'
import { printingMessages } from '#contract/messages/printing-messages.ts'
import { HostFailure, type HostFailureReason } from '#host/desktop-host.ts'
import { recordDiagnostic, recordError } from '#main/runtime/index.ts'

/** Runs work that uses the host's printers or dialogs. A `HostFailure` becomes a refusal with its reason. */
export async function refusingHostFailures<Result>(work: () => Promise<Result>): Promise<Result> {
  try {
    return await work()
  } catch (failure) {
    if (!(failure instanceof HostFailure)) throw failure
    const refused = refusalFor(failure.reason)
    recordDiagnostic('warn', 'documents.host', refused.message)
    if (failure.cause) recordError('documents.host', failure.cause)
    throw refused
  }
}

function refusalFor(reason: HostFailureReason): AuthDomainError {
  switch (reason.code) {
    case 'noBrowser':
      return refusal(printingMessages.printNoBrowser)
    case 'notLaidOut':
      return refusal(printingMessages.printNotLaidOut)
    case 'layoutTooSlow':
      return refusal(printingMessages.printLayoutTooSlow)
    case 'noPrintService':
      return refusal(printingMessages.printNoService)
    case 'noPrinters':
      return refusal(printingMessages.printNoPrinters)
    case 'noPrintAnswer':
      return refusal(printingMessages.printNoAnswer)
    case 'printCancelled':
      return refusal(printingMessages.printCancelled)
    case 'printerUnreachable':
      return refusal(printingMessages.printerUnreachable, { detail: reason.printer })
    case 'printerMissing':
      return refusal(printingMessages.printerMissing, { detail: reason.printer })
    case 'printRefused':
      return refusal(printingMessages.printRefused, { detail: reason.words })
    case 'noDialogProgram':
      return refusal(fileMessages.noDialogProgram)
    case 'noDisplay':
      return refusal(fileMessages.noDisplay)
    case 'dialogFailed':
      return refusal(fileMessages.dialogFailed)
  }
}

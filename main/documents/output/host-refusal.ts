/*
 * Translates failures of the desktop host into refusals the user can read. The wrapper runs the
 * work, picks a message by the reason's code, logs it and throws the refusal in place of the
 * failure.
 */
import { type AuthDomainError, refusal } from '#contract/domain-error.ts'
import { fileMessages } from '#contract/messages/file-messages.ts'
import { printingMessages } from '#contract/messages/printing-messages.ts'
import { HostFailure, type HostFailureReason } from '#host/desktop-host.ts'
import { recordDiagnostic, recordError } from '#main/runtime/index.ts'

/** Runs work that uses the host's printers or dialogs. A `HostFailure` becomes a refusal with its reason. */
export async function refusingHostFailures<Result>(work: () => Promise<Result>): Promise<Result> {
  try {
    // Without `await` the rejection would leave this function before `catch` could see it.
    return await work()
  } catch (failure) {
    // Everything else passes unchanged, such as the refusal `writeWholeFile` throws for a full
    // disk.
    if (!(failure instanceof HostFailure)) throw failure
    const refused = refusalFor(failure.reason)
    recordDiagnostic('warn', 'documents.host', refused.message)
    // The refusal carries only the words for the user, so the underlying cause is kept in the log.
    if (failure.cause) recordError('documents.host', failure.cause)
    throw refused
  }
}

/** For each reason that needs no further word. */
const MESSAGES = {
  noBrowser: printingMessages.printNoBrowser,
  notLaidOut: printingMessages.printNotLaidOut,
  layoutTooSlow: printingMessages.printLayoutTooSlow,
  noPrintService: printingMessages.printNoService,
  noPrinters: printingMessages.printNoPrinters,
  noPrintAnswer: printingMessages.printNoAnswer,
  printCancelled: printingMessages.printCancelled,
  noDialogProgram: fileMessages.noDialogProgram,
  noDisplay: fileMessages.noDisplay,
  dialogFailed: fileMessages.dialogFailed,
}

function refusalFor(reason: HostFailureReason): AuthDomainError {
  switch (reason.code) {
    case 'printerUnreachable':
    case 'printerMissing':
      return refusal(printingMessages[reason.code], { detail: reason.printer })
    case 'printRefused':
      return refusal(printingMessages.printRefused, { detail: reason.words })
    default:
      // The cases above have taken the codes that carry a detail; each code left needs its entry
      // in `MESSAGES`.
      return refusal(MESSAGES[reason.code])
  }
}

import { refusal } from '#contract/domain-error.ts'
import { fileMessages } from '#contract/messages/file-messages.ts'
import { labelAmong } from '#contract/messages/label-among.ts'
import { printingMessages } from '#contract/messages/printing-messages.ts'
import { HostFailure } from '#host/desktop-host.ts'
import { recordDiagnostic, recordError } from '#main/runtime/index.ts'

// the host knows nothing of our messages, and says a sentence
const SAID_BY_HOST = Object.values({ ...printingMessages, ...fileMessages })

/** Runs work that uses the host's printers or dialogs. A `HostFailure` becomes a refusal with its sentence. */
export async function refusingHostFailures<Result>(work: () => Promise<Result>): Promise<Result> {
  try {
    return await work()
  } catch (failure) {
    if (!(failure instanceof HostFailure)) throw failure
    const reason = failure.message || printingMessages.printFailed.en
    recordDiagnostic('warn', 'documents.host', reason)
    if (failure.cause) recordError('documents.host', failure.cause)
    throw refusal(labelAmong(SAID_BY_HOST, reason))
  }
}

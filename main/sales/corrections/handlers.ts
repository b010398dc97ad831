/*
 * Connects three 'sales.return' requests to the correction service, passing the input and the
 * acting user straight through.
 */
import { type Handler, handler } from '#main/runtime/index.ts'
import type { CorrectionService } from './correction-service.ts'

export function correctionHandlers(corrections: CorrectionService): readonly Handler[] {
  // Shared by the two requests that create a note; a quote leaves no document to issue again.
  const again = { answerAgain: (_: unknown, id: unknown) => corrections.issueAgain(String(id)) }
  return [
    handler('sales:quote-return', 'sales.return', (input, actor) => corrections.quoteReturn(input, actor)),
    handler(
      'sales:create-return',
      'sales.return',
      (input, actor) => corrections.createReturn(input, actor),
      again,
    ),
    handler(
      'sales:create-debit-note',
      'sales.return',
      (input, actor) => corrections.createDebitNote(input, actor),
      again,
    ),
  ]
}

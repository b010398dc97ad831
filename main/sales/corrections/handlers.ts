import { type Handler, handler } from '#main/runtime/index.ts'
import type { CorrectionService } from './correction-service.ts'

export const correctionHandlers = (corrections: CorrectionService): readonly Handler[] => [
  handler('sales:create-return', 'sales.return', (input, actor) => corrections.createReturn(input, actor)),
  handler('sales:create-debit-note', 'sales.return', (input, actor) =>
    corrections.createDebitNote(input, actor),
  ),
]

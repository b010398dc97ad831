import type { Label } from '#common/label.ts'
import { accessMessages } from './access-messages.ts'
import { accountingMessages } from './accounting-messages.ts'
import { assistantMessages } from './assistant-messages.ts'
import { authErrors } from './auth-errors.ts'
import { backupMessages } from './backup-messages.ts'
import { batchDateMessages } from './batch-date-messages.ts'
import { cashMessages } from './cash-messages.ts'
import { catalogMessages } from './catalog-messages.ts'
import { failureMessages } from './failure-messages.ts'
import { fileMessages } from './file-messages.ts'
import { formMessages } from './form-messages.ts'
import { labelAmong } from './message.ts'
import { orderMessages } from './order-messages.ts'
import { phoneMessages } from './phone-messages.ts'
import { printingMessages } from './printing-messages.ts'
import { procurementMessages } from './procurement-messages.ts'
import { reportMessages } from './report-messages.ts'
import { saleMessages } from './sale-messages.ts'
import { stockMessages } from './stock-messages.ts'

/** All that a service or a schema may answer, except what an import says of its rows. */
export const knownMessages: readonly Label[] = [
  ...Object.values(authErrors),
  ...Object.values(accessMessages),
  ...Object.values(formMessages),
  ...Object.values(failureMessages),
  ...Object.values(catalogMessages),
  ...Object.values(stockMessages),
  ...batchDateMessages,
  ...Object.values(saleMessages),
  ...Object.values(cashMessages),
  ...Object.values(orderMessages),
  ...Object.values(procurementMessages),
  ...Object.entries(accountingMessages).map(([en, ar]) => ({ en, ar })),
  ...Object.values(printingMessages),
  ...Object.values(fileMessages),
  ...Object.values(reportMessages),
  ...Object.values(backupMessages),
  ...Object.values(phoneMessages),
  ...Object.values(assistantMessages),
]

/** What a service or a schema said, in both languages, whichever it used. */
export const messageLabel = (text: string): Label => labelAmong(knownMessages, text)

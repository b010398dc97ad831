import { sql } from 'drizzle-orm'
import { stocktakeLines } from './tables.ts'

const { countedQty, balanceWhenCounted } = stocktakeLines

/** What the shelf held, or null before it was counted. One that was confirmed as expected held what the books said. */
export const lineCount = sql<number | null>`ifnull(${countedQty}, max(${balanceWhenCounted}, 0))`

/** What completing the stocktake books, or has booked. */
export const lineDifference = sql<number | null>`${lineCount} - ${balanceWhenCounted}`

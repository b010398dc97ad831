import { eq } from 'drizzle-orm'
import { z } from 'zod'
import { onlineOrderInbox } from '#main/online/tables.ts'
import { prepared, type Reader, recordDiagnostic, type Slot } from '#main/runtime/index.ts'

const noteSchema = z.string().nullable().default(null)

/** A line with which a ticket was opened: the product as which a dish is sold, and how the customer calls it. */
const ticketLineSchema = z.object({
  productId: z.string(),
  unitPriceCents: z.int(),
  quantity: z.int(),
  /** As the ticket has it: a long one is cut off there. */
  addition: z.string().nullable(),
  productName: z.string(),
  manualAddition: z.string().optional(),
})
export type TicketLine = z.infer<typeof ticketLineSchema>

/** What the kitchen shows of an online order. */
const onlineDataSchema = z.object({
  items: z
    .array(z.object({ productName: z.string(), quantity: z.int(), manualAddition: z.string().nullish() }))
    .readonly(),
  totalCents: z.int(),
  orderNotes: z
    .object({ customerNote: noteSchema, customerMessage: noteSchema, internalNote: noteSchema })
    .nullish(),
  kind: z.enum(['dine-in', 'drive-thru']).optional(),
  tableName: z.string().nullable().default(null),
  vehicleNumber: z.int().nullable().default(null),
  orderNumber: z.int().nullable().default(null),
  paymentStatus: z.string().optional(),
  status: z.string().optional(),
  /** Absent unless a cashier has opened it at the register. */
  ticket: z.array(ticketLineSchema).optional(),
})
export type OnlineData = z.infer<typeof onlineDataSchema>

/** Finds the online order of a kitchen order that has no inbox row, as in the polling mode. */
export type OnlineOrderLookup = (
  kitchenOrderId: string,
) => z.input<typeof onlineDataSchema> | null | undefined

const selectPayload = prepared((db, kitchenOrderId: Slot<string>) =>
  db
    .select({
      payloadJson: onlineOrderInbox.payloadJson,
      paymentStatus: onlineOrderInbox.paymentStatus,
      ticketJson: onlineOrderInbox.ticketJson,
      paidElsewhereAt: onlineOrderInbox.paidElsewhereAt,
    })
    .from(onlineOrderInbox)
    .where(eq(onlineOrderInbox.kitchenOrderId, kitchenOrderId))
    .orderBy(onlineOrderInbox.seq),
)

type InboxRow = ReturnType<typeof selectPayload.all>[number]

const dataIn = ({ payloadJson, paymentStatus, ticketJson, paidElsewhereAt }: InboxRow) => ({
  ...JSON.parse(payloadJson),
  paymentStatus: paidElsewhereAt === null ? paymentStatus : 'paid',
  ...(ticketJson && { ticket: JSON.parse(ticketJson) }),
})

export class OnlineDataReader {
  readonly #db: Reader
  readonly #lookup: OnlineOrderLookup | undefined
  /** The list is polled, and one log line for each order is enough. */
  readonly #logged = new Set<string>()

  constructor(db: Reader, lookup?: OnlineOrderLookup) {
    this.#db = db
    this.#lookup = lookup
  }

  /** What can't be read counts as absent, so that the kitchen still gets its list. */
  read(kitchenOrderId: string): OnlineData | undefined {
    const row = selectPayload.get(this.#db, kitchenOrderId)
    try {
      if (row) return onlineDataSchema.parse(dataIn(row))
      const found = this.#lookup?.(kitchenOrderId)
      return found ? onlineDataSchema.parse(found) : undefined
    } catch (failure) {
      this.#logOnce(kitchenOrderId, failure)
      return undefined
    }
  }

  #logOnce(kitchenOrderId: string, failure: unknown): void {
    if (this.#logged.has(kitchenOrderId)) return
    this.#logged.add(kitchenOrderId)
    // only the name: a parser's message quotes the customer's order
    const kind = failure instanceof Error ? failure.name : 'unknown'
    recordDiagnostic('error', 'restaurant', `unreadable online data of order ${kitchenOrderId} (${kind})`)
  }
}

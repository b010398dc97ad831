/*
 * Compares the events that a day of trade leaves in the outbox with the list of fields the server
 * expects. After each change it reads the rows written since the one before, checks their kinds,
 * order and record ids against what the day announced, and then checks the names of the payload's
 * fields. A field that is added, renamed or left out fails the test, but values other than the id
 * are not compared.
 */
import { gt } from 'drizzle-orm'
import { expect, test } from 'vitest'
import { syncEvents } from '#main/runtime/index.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { dayOfTrade } from './test-day.ts'

const SALE = `id invoiceNumber kind status saleType cashierUserId customerId customerName shiftId originalSaleId
  returnReason subtotalCents discountCents taxCents totalCents amountPaidCents changeCents completedAt lines payments`
const STOCK = `id productId type quantityDelta quantityOnHand referenceType referenceId actorUserId notes createdAt`

/** The fields of each payload: the central server relies on all of them, with null for what is absent. */
const FIELDS: Readonly<Record<string, string>> = {
  sale: SALE,
  'sale cancelled': 'id status cancelledAt',
  stock: STOCK,
  product: `id sku name nameAr categoryId categoryName brandId unitId purchasePriceCents sellingPriceCents taxRateBps
    minStock isActive quantityOnHand hasImage`,
  category: 'id name code parentId isActive',
  customer: 'id name phone creditLimitCents balanceCents vatNumber isActive',
  customer_payment: 'id customerId saleId method amountCents reference balanceCents createdAt',
  shift: `id status cashierUserId openingCashCents expectedCashCents actualCashCents differenceCents salesCount
    salesTotalCents cashSalesCents openedAt closedAt`,
  cash_session: `id status openingBalanceCents expectedBalanceCents actualBalanceCents differenceCents notes openedAt
    closedAt`,
  cash_transaction: 'id sessionId kind amountCents reference notes actorUserId createdAt',
}

test('each change writes its events, with the whole payload', async () => {
  const shop = await openTestShop()
  // The highest `seq` seen so far. It stays as it is when a change wrote nothing.
  let last = 0
  for await (const announced of dayOfTrade(shop)) {
    const written = shop.db
      .select()
      .from(syncEvents)
      .where(gt(syncEvents.seq, last))
      .orderBy(syncEvents.seq)
      .all()
    last = written.at(-1)?.seq ?? last
    // Where the day announces no id, any text passes here, and the payload's id is still compared
    // below.
    expect(written.map(event => [`${event.entityType} ${event.operation}`, event.entityId])).toEqual(
      announced.map(([kind, entityId]) => [kind, entityId ?? expect.any(String)]),
    )
    for (const { entityType, operation, entityId, payloadJson } of written) {
      const payload = JSON.parse(payloadJson)
      expect(payload.id).toBe(entityId)
      // A cancelled sale has a shorter payload of its own, so the exact pair is looked up before
      // the type.
      const fields = FIELDS[`${entityType} ${operation}`] ?? FIELDS[entityType]
      expect(Object.keys(payload).sort(), `${entityType} ${operation}`).toEqual(fields?.split(/\s+/).sort())
    }
  }
})

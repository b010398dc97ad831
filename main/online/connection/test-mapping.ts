import type { OnlineOrderMapping } from '#contract/online.ts'

/** The record of an order that has just been polled. */
export const testMapping = (fields: Partial<OnlineOrderMapping> = {}): OnlineOrderMapping => ({
  onlineOrderId: 'order-1',
  kitchenOrderId: `kitchen-of-${fields.onlineOrderId ?? 'order-1'}`,
  orderNumber: 1,
  kind: 'drive-thru',
  vehicleNumber: null,
  tableName: null,
  items: [{ productId: null, productName: 'قهوة', quantity: 1, unitPriceCents: 1150, lineTotalCents: 1150 }],
  totalCents: 1150,
  paymentStatus: 'unpaid',
  onlineStatus: 'received',
  posStatus: 'pending',
  receivedAt: '2027-03-01T09:00:00.000Z',
  updatedAt: '2027-03-01T09:00:00.000Z',
  saleId: null,
  saleLinked: false,
  ...fields,
})

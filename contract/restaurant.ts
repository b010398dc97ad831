import { z } from 'zod'
import { isoDateTimeSchema, recordIdSchema } from './building-blocks.ts'
import { defineChannels } from './channel.ts'
import { optionalText, sortOrderSchema } from './shared-fields.ts'

export const orderTypeSchema = z.enum(['dine-in', 'takeaway', 'delivery'])
export type OrderType = z.infer<typeof orderTypeSchema>
export const restaurantOrderStatusSchema = z.enum(['pending', 'preparing', 'ready', 'completed', 'cancelled'])
export type RestaurantOrderStatus = z.infer<typeof restaurantOrderStatusSchema>

const optionalNameSchema = z.string().trim().max(120).optional()

const saveRestaurantAreaInputSchema = z.object({
  areaId: recordIdSchema.nullish(),
  name: z.string().trim().min(1).max(120),
  nameAr: optionalNameSchema,
  sortOrder: sortOrderSchema,
  isActive: z.boolean().default(true),
})
export type SaveRestaurantAreaInput = z.infer<typeof saveRestaurantAreaInputSchema>

export const saveRestaurantTableInputSchema = z.object({
  tableId: recordIdSchema.nullish(),
  areaId: recordIdSchema.nullish(),
  code: z.string().trim().min(1).max(32),
  name: optionalNameSchema,
  seats: z.int().min(1).max(100).nullish(),
  sortOrder: sortOrderSchema,
  isActive: z.boolean().default(true),
})
export type SaveRestaurantTableInput = z.infer<typeof saveRestaurantTableInputSchema>

const createRestaurantOrderInputSchema = z.object({
  tableId: recordIdSchema.nullish(),
  orderType: orderTypeSchema.default('dine-in'),
  label: optionalText(120),
  notes: optionalText(500),
})
export type CreateRestaurantOrderInput = z.infer<typeof createRestaurantOrderInputSchema>

const setRestaurantOrderStatusInputSchema = z.object({
  orderId: recordIdSchema,
  status: restaurantOrderStatusSchema,
})
export type SetRestaurantOrderStatusInput = z.infer<typeof setRestaurantOrderStatusInputSchema>

const linkRestaurantOrderSaleInputSchema = z.object({
  orderId: recordIdSchema,
  saleId: recordIdSchema,
})
export type LinkRestaurantOrderSaleInput = z.infer<typeof linkRestaurantOrderSaleInputSchema>

const restaurantAreaSummarySchema = z.object({
  id: recordIdSchema,
  name: z.string(),
  nameAr: z.string().nullable(),
  sortOrder: z.int(),
  isActive: z.boolean(),
})
export type RestaurantAreaSummary = z.infer<typeof restaurantAreaSummarySchema>

const restaurantTableSummarySchema = z.object({
  id: recordIdSchema,
  areaId: recordIdSchema.nullable(),
  areaName: z.string().nullable(),
  code: z.string(),
  name: z.string().nullable(),
  seats: z.int().nullable(),
  sortOrder: z.int(),
  isActive: z.boolean(),
  occupied: z.boolean(),
})
export type RestaurantTableSummary = z.infer<typeof restaurantTableSummarySchema>

const restaurantOrderSummarySchema = z.object({
  id: recordIdSchema,
  saleId: recordIdSchema.nullable(),
  tableId: recordIdSchema.nullable(),
  tableCode: z.string().nullable(),
  orderType: orderTypeSchema,
  status: restaurantOrderStatusSchema,
  label: z.string().nullable(),
  notes: z.string().nullable(),
  openedAt: isoDateTimeSchema,
  firedAt: isoDateTimeSchema.nullable(),
  readyAt: isoDateTimeSchema.nullable(),
  completedAt: isoDateTimeSchema.nullable(),
  lineCount: z.int(),
  total: z.number(),
})
export type RestaurantOrderSummary = z.infer<typeof restaurantOrderSummarySchema>

const changedItemSchema = z.object({
  productName: z.string(),
  manualAddition: z.string().optional(),
  /** Negative: there are fewer than before. Zero: only the price has changed. */
  quantity: z.int(),
  amountCents: z.int(),
})
export type ChangedItem = z.infer<typeof changedItemSchema>

/** What has happened to an online order since its invoice, and somebody must settle. */
const unsettledSchema = z.object({
  /** What the customer has changed; empty for an order that was cancelled. */
  items: z.array(changedItemSchema),
  /** By how much the rest of the total has changed, such as the delivery or a discount. */
  otherCents: z.int().optional(),
  /** The order was cancelled: what is left of its invoice. */
  cancelledCents: z.int().optional(),
  /** What the customer has paid online, although the register had taken the money. */
  paidAgainCents: z.int().optional(),
  /** By how much the customer has paid more online than the invoice says, which counts as paid online. */
  overpaidOnlineCents: z.int().optional(),
  /** Another device has the order, but its cash was taken here. */
  cashOfOtherDeviceCents: z.int().optional(),
})
export type Unsettled = z.infer<typeof unsettledSchema>

const unsettledChangeSchema = unsettledSchema.extend({
  /** Another one after each further change. */
  id: recordIdSchema,
  /** Negative: the customer gets money back. */
  amountCents: z.int(),
  /** The order counts as paid in cash because it was handed over unpaid; nobody has counted that cash. */
  mayLackCash: z.boolean().optional(),
})
export type UnsettledChange = z.infer<typeof unsettledChangeSchema>

/** "taken in cash" at the hand-over: its invoice is still to come. */
const orderPaymentSchema = z.enum(['due', 'taken in cash', 'paid', 'on account'])
export type OrderPayment = z.infer<typeof orderPaymentSchema>

/** A restore, or the moment at which the till was connected to the platform. */
const placedBeforeSchema = z.enum(['restore', 'connection'])
export type PlacedBefore = z.infer<typeof placedBeforeSchema>

const orderDestinationSchema = z.object({
  kind: z.enum(['dine-in', 'drive-thru']),
  tableName: z.string().nullable(),
  vehicleNumber: z.int().nullable(),
  orderNumber: z.int().nullable(),
})

/** An order as the kitchen sees it. */
const restaurantOrderDetailSchema = restaurantOrderSummarySchema.extend({
  orderNotes: z
    .object({
      customerNote: z.string().nullable(),
      customerMessage: z.string().nullable(),
      internalNote: z.string().nullable(),
    })
    .optional(),
  lines: z.array(
    z.object({
      productName: z.string(),
      productNameAr: z.string().nullish(),
      quantity: z.int(),
      modifiers: z.array(z.object({ name: z.string(), nameAr: z.string().nullish(), quantity: z.int() })),
      /**
       * "added" since the kitchen began; "made" before the order came back for more. Not to be made: "removed" at the
       * register, or "cancelled" by the customer.
       */
      mark: z.enum(['added', 'made', 'removed', 'cancelled']).optional(),
    }),
  ),
  payment: orderPaymentSchema,
  /** Of an online order, whose label is Arabic. */
  destination: orderDestinationSchema.optional(),
  /** When the kitchen got it back, because the customer ordered more. */
  backSince: isoDateTimeSchema.optional(),
  /** The customer had got it already, so it is still due. */
  isCancelledByCustomer: z.literal(true).optional(),
  /** How it was paid online, until somebody has said how that counts; empty if the platform doesn't say. */
  paidBy: z.string().optional(),
  /** Until somebody has dealt with it. */
  unsettled: unsettledChangeSchema.optional(),
  /** Nobody can tell whether it was made, because it was placed before this. */
  placedBefore: placedBeforeSchema.optional(),
})
export type RestaurantOrderDetail = z.infer<typeof restaurantOrderDetailSchema>

export const restaurantChannels = defineChannels({
  tablesListAreas: {
    channel: 'tables:list-areas',
    api: 'tables.listAreas',
    does: 'reads',
    browsers: 'signed in',
    result: z.array(restaurantAreaSummarySchema),
  },
  tablesSaveArea: {
    channel: 'tables:save-area',
    api: 'tables.saveArea',
    does: 'writes',
    browsers: 'signed in',
    request: saveRestaurantAreaInputSchema,
    result: restaurantAreaSummarySchema,
  },
  tablesList: {
    channel: 'tables:list',
    api: 'tables.list',
    does: 'reads',
    isLookUp: true,
    browsers: 'signed in',
    result: z.array(restaurantTableSummarySchema),
  },
  tablesSaveTable: {
    channel: 'tables:save-table',
    api: 'tables.saveTable',
    does: 'writes',
    browsers: 'signed in',
    request: saveRestaurantTableInputSchema,
    result: restaurantTableSummarySchema,
  },
  restaurantOrdersCreate: {
    channel: 'restaurant-orders:create',
    api: 'restaurantOrders.create',
    does: 'writes',
    browsers: 'signed in',
    request: createRestaurantOrderInputSchema,
    result: restaurantOrderSummarySchema,
  },
  restaurantOrdersListOpen: {
    channel: 'restaurant-orders:list-open',
    api: 'restaurantOrders.listOpen',
    does: 'reads',
    browsers: 'signed in',
    result: z.array(restaurantOrderDetailSchema),
  },
  restaurantOrdersListForKitchen: {
    channel: 'restaurant-orders:list-for-kitchen',
    api: 'restaurantOrders.listForKitchen',
    does: 'reads',
    browsers: 'signed in',
    result: z.array(restaurantOrderDetailSchema),
  },
  restaurantOrdersDismiss: {
    channel: 'restaurant-orders:dismiss',
    api: 'restaurantOrders.dismiss',
    does: 'writes',
    browsers: 'signed in',
    request: recordIdSchema,
    result: restaurantOrderSummarySchema,
  },
  restaurantOrdersPutAway: {
    channel: 'restaurant-orders:put-away',
    api: 'restaurantOrders.putAway',
    does: 'writes',
    browsers: 'signed in',
    mayRepeat: true,
    leavesNothingToPost: true,
    request: z.array(recordIdSchema).min(1).max(500),
    answer: 'nothing',
  },
  restaurantOrdersSetStatus: {
    channel: 'restaurant-orders:set-status',
    api: 'restaurantOrders.setStatus',
    does: 'writes',
    browsers: 'signed in',
    request: setRestaurantOrderStatusInputSchema,
    result: restaurantOrderSummarySchema,
    args: ['orderId', 'status'],
  },
  restaurantOrdersLinkSale: {
    channel: 'restaurant-orders:link-sale',
    api: 'restaurantOrders.linkSale',
    does: 'writes',
    browsers: 'signed in',
    request: linkRestaurantOrderSaleInputSchema,
    result: restaurantOrderSummarySchema,
    args: ['orderId', 'saleId'],
  },
})

/*
 * Builds the sample data of a café by sending functions as source text into the page, where they
 * call `desktopApi`. Tables and items go in first, because the orders look them up by table code,
 * SKU and option name. Each entry of `ORDERS` then travels as JSON in its own call, which creates
 * the order, moves it through its statuses and, if it has lines, sells them and links the sale to
 * the order.
 */
import type { CreateRestaurantOrderInput, RestaurantOrderStatus } from '#contract/restaurant.ts'
import type { Page } from './page.ts'

/** The item that offers both option groups: the size, which is required, and the extras. */
export const ITEM_WITH_OPTIONS = { en: 'Flat white', ar: 'فلات وايت' }
/** It has an open order; "T4" is free, and "R2" is switched off. */
export const OCCUPIED_TABLE = 'T1'

/** Its order's sale is cancelled by `receiveOnlineOrders`. */
export const TABLE_OF_CANCELLED = 'R1'

interface SampleLine {
  readonly sku: string
  readonly quantity?: number
  /** By their English names. */
  readonly options?: readonly string[]
  readonly manualAddition?: string
}

/**
 * The table is named by its code, since its id exists only once the page has created it.
 */
interface SampleOrder extends Omit<CreateRestaurantOrderInput, 'tableId'> {
  readonly tableCode?: string
  /**
   * Set one after the other once the order exists, so the last one is the status it ends in; an
   * empty list leaves the order as it was created.
   */
  readonly moves: readonly RestaurantOrderStatus[]
  /**
   * An order without lines gets no sale.
   */
  readonly lines: readonly SampleLine[]
}

const ORDERS: readonly SampleOrder[] = [
  {
    orderType: 'dine-in',
    tableCode: 'T3',
    moves: ['preparing', 'ready', 'completed'],
    lines: [{ sku: 'V60' }],
  },
  { orderType: 'takeaway', moves: ['cancelled'], lines: [] },
  {
    orderType: 'takeaway',
    label: 'أبو خالد',
    moves: ['preparing', 'ready'],
    lines: [{ sku: 'HIBISCUS', quantity: 2, manualAddition: 'ثلج قليل' }],
  },
  {
    orderType: 'dine-in',
    tableCode: OCCUPIED_TABLE,
    moves: ['preparing'],
    lines: [
      { sku: 'FLAT-WHITE', quantity: 2, options: ['Large', 'Extra shot', 'Oat milk'] },
      { sku: 'HALLOUMI', manualAddition: 'بدون طماطم' },
      { sku: 'DATE-CAKE' },
    ],
  },
  {
    orderType: 'delivery',
    label: 'Red Sea Catering, second floor',
    notes: 'Ring twice',
    moves: [],
    lines: [
      { sku: 'V60', quantity: 12 },
      { sku: 'BREAKFAST', quantity: 4 },
    ],
  },
  {
    orderType: 'dine-in',
    tableCode: TABLE_OF_CANCELLED,
    moves: [],
    lines: [{ sku: 'FLAT-WHITE', options: ['Small'] }],
  },
]

/**
 * Gives a café areas and tables, a few items with options, supplies, and kitchen orders in every status, each billed
 * by a completed sale. The owner must be signed in.
 */
export async function fillCafe(page: Page): Promise<void> {
  await page.evaluate(`(${layTablesInPage})()`)
  await page.evaluate(`(${stockInPage})(${JSON.stringify(ITEM_WITH_OPTIONS)})`)
  // One at a time, so the orders are created in the sequence of the list.
  for (const order of ORDERS) await page.evaluate(`(${orderInPage})(${JSON.stringify(order)})`)
}

// these functions are serialized and run in the page, so they must not use outer variables

async function layTablesInPage(): Promise<void> {
  if (!desktopApi) throw new Error('The page has no desktop API')
  const { tables } = desktopApi
  const hall = await tables.saveArea({ name: 'Main hall', nameAr: 'الصالة الرئيسية' })
  const roof = await tables.saveArea({ name: 'Roof terrace', nameAr: 'السطح', sortOrder: 1 })
  // Codes count from 1 while the index counts from 0: the first table is T1 with 2 seats, the last
  // T4 with 6.
  for (const [index, seats] of [2, 2, 4, 6].entries())
    await tables.saveTable({ areaId: hall.id, code: `T${index + 1}`, seats })
  await tables.saveTable({ areaId: roof.id, code: 'R1', name: 'جلسة العائلات', seats: 8, sortOrder: 1 })
  await tables.saveTable({ areaId: roof.id, code: 'R2', seats: 4, sortOrder: 1, isActive: false })
  await tables.saveTable({ code: 'BAR', name: 'At the counter', sortOrder: 2 })
}

/**
 * The item with options comes in as an argument, because the constant doesn't exist in the page.
 */
async function stockInPage(withOptions: typeof ITEM_WITH_OPTIONS): Promise<void> {
  if (!desktopApi) throw new Error('The page has no desktop API')
  const { categories, modifiers, products, units } = desktopApi
  const unitId = (await units.list({})).find(({ symbol }) => symbol === 'pc')?.id
  if (!unitId) throw new Error('There is no unit of pieces')
  // Both groups are saved before the products, as their ids are needed to attach them to an item.
  const size = await modifiers.saveGroup({
    name: 'Size',
    nameAr: 'الحجم',
    selectionType: 'single',
    required: true,
    options: [
      { name: 'Small', nameAr: 'صغير' },
      { name: 'Medium', nameAr: 'وسط', price: 2, sortOrder: 1 },
      { name: 'Large', nameAr: 'كبير', price: 4, sortOrder: 2 },
    ],
  })
  const extras = await modifiers.saveGroup({
    name: 'Extras',
    nameAr: 'الإضافات',
    maxSelect: 3,
    sortOrder: 1,
    options: [
      { name: 'Extra shot', nameAr: 'شوت إضافي', price: 3 },
      { name: 'Oat milk', nameAr: 'حليب شوفان', price: 4, sortOrder: 1 },
      { name: 'Caramel', nameAr: 'كراميل', price: 2.5, sortOrder: 2 },
    ],
  })

  const drinks = (await categories.create({ name: 'مشروبات مختصة' })).id
  const food = (await categories.create({ name: 'فطور ومخبوزات' })).id
  const items: [sku: string, name: string, nameAr: string, price: number, categoryId: string][] = [
    ['FLAT-WHITE', withOptions.en, withOptions.ar, 16, drinks],
    ['V60', 'V60 filter coffee', 'قهوة مقطرة', 19, drinks],
    ['HIBISCUS', 'Iced hibiscus', 'كركديه بارد', 14, drinks],
    ['HALLOUMI', 'Halloumi sandwich', 'ساندويتش حلوم', 23, food],
    ['DATE-CAKE', 'Date cake', 'كيكة التمر', 17.5, food],
    [
      'BREAKFAST',
      'Breakfast for two with shakshuka and foul',
      'فطور لشخصين مع شكشوكة وفول وخبز تميس',
      89,
      food,
    ],
  ]
  for (const [sku, name, nameAr, sellingPrice, categoryId] of items) {
    const prices = { sellingPrice, purchasePrice: sellingPrice / 2 }
    const { id } = await products.create({ sku, name, nameAr, unitId, categoryId, ...prices })
    // Compares the English name, so exactly one of these items, FLAT-WHITE, gets the two groups.
    if (name === withOptions.en) await modifiers.setProductGroups(id, [size.id, extras.id])
  }

  // The stirrers start below their minimum, 80 against 100; the other two start above theirs.
  const supplies: [name: string, purchasePrice: number, initialStock: number, minStock: number][] = [
    ['أكواب ورقية 8 أونص', 0.35, 1200, 200],
    ['Wooden stirrers', 0.05, 80, 100],
    ['مناديل', 4.5, 30, 0],
  ]
  for (const [index, [name, purchasePrice, initialStock, minStock]] of supplies.entries())
    await products.create({
      sku: `SUP-${index + 1}`,
      itemKind: 'supply',
      name,
      unitId,
      purchasePrice,
      sellingPrice: 0,
      initialStock,
      minStock,
    })
}

async function orderInPage({ tableCode, moves, lines, ...fields }: SampleOrder): Promise<void> {
  if (!desktopApi) throw new Error('The page has no desktop API')
  const { modifiers, products, restaurantOrders, sales, tables } = desktopApi
  // Without a table code nothing matches and the id stays undefined, as for takeaway and delivery.
  // A mistyped code ends the same way, without an error.
  const tableId = (await tables.list()).find(({ code }) => code === tableCode)?.id
  const order = await restaurantOrders.create({ ...fields, tableId })
  for (const status of moves) await restaurantOrders.setStatus(order.id, status)
  if (lines.length === 0) return

  const allOptions = (await modifiers.listGroups()).flatMap(({ options }) => options)
  let amount = 0
  const cart = []
  for (const { sku, quantity = 1, options = [], manualAddition } of lines) {
    // The search may return more than the one product, so the exact SKU decides.
    const product = (await products.list({ search: sku })).items.find(product => product.sku === sku)
    if (!product) throw new Error(`The café has no item ${sku}`)
    // Names are matched across all groups, so an option name must be unique among them; an unknown
    // name is dropped silently.
    const chosen = allOptions.filter(({ name }) => options.includes(name))
    // Options are charged per piece: two large flat whites with an extra shot and oat milk are 2 ×
    // (16 + 4 + 3 + 4) = 54. With the sandwich at 23 and the cake at 17.5, the order on T1 comes
    // to 94.5.
    amount += quantity * chosen.reduce((sum, { price }) => sum + price, product.sellingPrice)
    cart.push({
      productId: product.id,
      quantity,
      unitPrice: product.sellingPrice,
      manualAddition,
      modifiers: chosen.map(({ id }) => ({ optionId: id })),
    })
  }
  // The single card payment covers the whole amount; the sale type is "cash" because nothing is
  // left on credit.
  const { sale } = await sales.complete({
    saleType: 'cash',
    lines: cart,
    payments: [{ method: 'card', amount }],
  })
  // Comes last, because it needs the ids of both the order and the completed sale.
  await restaurantOrders.linkSale(order.id, sale.id)
}

/*
 * Builds the demo shop's products from compact rows, one group for each category. A row's key ties
 * everything together: it gives the id and the SKU, finds the expiry and damage data, and is what
 * the baskets of the demo sales refer to with "p-" in front. Stock value and weekly revenue are
 * derived from the row, so they can't drift from its prices and quantities. The predicates at the
 * end decide what counts as low, out or expiring for both the product filters and the overview's
 * counts.
 */
import { STANDARD_VAT_BPS } from '#common/vat.ts'
import { isoNow } from '#main/runtime/index.ts'
import type { PosSyncProduct } from '../shop-views.ts'
import type { DemoTimes } from './demo-times.ts'

/**
 * The columns are told apart by position alone. The five numbers share one type, so the compiler
 * won't notice two that have been swapped.
 */
type Row = readonly [
  key: string,
  barcodeEnd: string,
  name: string,
  nameAr: string,
  purchasePriceCents: number,
  sellingPriceCents: number,
  quantityOnHand: number,
  minStock: number,
  sales7dQty: number,
]

type Batches = Partial<Pick<PosSyncProduct, 'nearestExpiry' | 'expiredQty' | 'damagedQty'>>

export function demoProducts({ expiryIso }: DemoTimes): PosSyncProduct[] {
  // Keyed by the row's first column. A product not listed here has no expiry date and isn't
  // tracked for expiry.
  const batches: Readonly<Record<string, Batches>> = {
    maamoul: { nearestExpiry: expiryIso(5) },
    croissant: { nearestExpiry: expiryIso(1), damagedQty: 2 },
    milk: { nearestExpiry: expiryIso(3) },
    laban: { nearestExpiry: expiryIso(-2), expiredQty: 6 },
    labneh: { nearestExpiry: expiryIso(2), damagedQty: 1 },
  }
  const category = (key: string, categoryName: string, rows: readonly Row[]): PosSyncProduct[] =>
    rows.map(row => ({ ...productOf(row, batches[row[0]]), categoryId: `cat-${key}`, categoryName }))

  return [
    ...category('coffee', 'Coffee and tea', [
      ['espresso', '015', 'Espresso', 'إسبريسو', 250, 900, 240, 40, 100],
      ['saudi-coffee', '022', 'Saudi coffee with cardamom', 'قهوة سعودية بالهيل', 300, 1200, 86, 20, 41],
      ['karak', '039', 'Karak tea', 'شاي كرك', 120, 500, 130, 30, 60],
    ]),
    ...category('bakery', 'Bakery', [
      ['maamoul', '046', 'Date maamoul', 'معمول بالتمر', 150, 400, 9, 12, 30],
      ['croissant', '053', 'Butter croissant', 'كرواسون بالزبدة', 320, 850, 18, 10, 48],
      ['fatayer', '060', 'Cheese fatayer', 'فطائر بالجبن', 260, 700, 0, 8, 24],
    ]),
    ...category('dairy', 'Dairy', [
      ['milk', '077', 'Fresh milk 1 l', 'حليب طازج 1 لتر', 480, 650, 24, 15, 20],
      ['laban', '084', 'Laban 1 l', 'لبن 1 لتر', 430, 600, 14, 10, 12],
      ['labneh', '091', 'Labneh 400 g', 'لبنة 400 جم', 620, 900, 6, 8, 8],
    ]),
    ...category('pantry', 'Pantry', [
      ['rice', '107', 'Basmati rice 5 kg', 'أرز بسمتي 5 كجم', 3900, 5200, 32, 10, 3],
      ['dates', '114', 'Sukkari dates 1 kg', 'تمر سكري 1 كجم', 2200, 3500, 45, 10, 8],
      ['honey', '121', 'Sidr honey 500 g', 'عسل سدر 500 جم', 5600, 8500, 0, 4, 1],
    ]),
  ]
}

function productOf(row: Row, batches: Batches = {}): PosSyncProduct {
  // The espresso row becomes p-espresso with barcode 2000000000015, a stock value of 250 × 240 =
  // 60,000 and a weekly revenue of 900 × 100 = 90,000. The batches are spread after the zero
  // quantities so that they replace them.
  const [key, barcodeEnd, name, nameAr, purchasePriceCents, sellingPriceCents, ...quantities] = row
  const [quantityOnHand, minStock, sales7dQty] = quantities
  return {
    id: `p-${key}`,
    sku: key.toUpperCase(),
    name,
    nameAr,
    barcode: `2000000000${barcodeEnd}`,
    purchasePriceCents,
    sellingPriceCents,
    taxRateBps: STANDARD_VAT_BPS,
    quantityOnHand,
    minStock,
    trackExpiry: batches.nearestExpiry !== undefined,
    expiredQty: 0,
    damagedQty: 0,
    ...batches,
    stockValueCents: purchasePriceCents * quantityOnHand,
    sales7dQty,
    sales7dRevenueCents: sellingPriceCents * sales7dQty,
    isActive: true,
  }
}

/**
 * Leaves out an empty shelf, so that no product is both low and out. Reaching the minimum is
 * already low.
 */
export const isLow = ({ quantityOnHand, minStock }: PosSyncProduct): boolean =>
  quantityOnHand > 0 && quantityOnHand <= minStock

export const isOut = ({ quantityOnHand }: PosSyncProduct): boolean => quantityOnHand <= 0

/**
 * Compares the dates as text. A date already past doesn't count: laban, two days over, is left
 * out, while the other four dated products count.
 */
export const isExpiring = ({ nearestExpiry = '' }: PosSyncProduct): boolean => nearestExpiry > isoNow()

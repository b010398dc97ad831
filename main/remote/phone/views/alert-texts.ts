/*
 * Words the alerts that a phone shows, in English and Arabic. The query in alerts.ts yields a
 * StockAlert for each finding, stockAlertTexts turns it into an id, a severity and texts, and the
 * caller adds the kind, the time and the product. The e-invoices have one alert of their own,
 * which carries only a count.
 */
import { productLabel } from '#common/product-display-name.ts'
import type { PosSyncAlert } from '../shop-views.ts'

/**
 * The query fills only the columns that matter to a kind and leaves the others NULL: an expiring
 * batch comes without quantities, a low stock without a batch. A case may therefore read only the
 * fields of its own kind.
 */
export interface StockAlert {
  readonly kind: 'out_of_stock' | 'low_stock' | 'expiring'
  readonly productId: string
  readonly name: string
  readonly nameAr: string | null
  readonly quantityOnHand: number
  readonly minStock: number
  /** Of the batch that expires. */
  readonly batchId: string
  readonly expiresAt: string
}

type Texts = Pick<PosSyncAlert, 'id' | 'severity' | 'title' | 'titleAr' | 'description' | 'descriptionAr'>

export function stockAlertTexts(alert: StockAlert): Texts {
  const { kind, productId, quantityOnHand, minStock, batchId, expiresAt } = alert
  const name = productLabel(alert)
  // There is no default, so a new kind needs a case of its own here.
  switch (kind) {
    case 'out_of_stock':
      return {
        id: `out-${productId}`,
        severity: 'critical',
        title: `${name.en} out of stock`,
        titleAr: `نفاد ${name.ar}`,
        description: 'Quantity 0',
        descriptionAr: 'الكمية صفر',
      }
    case 'low_stock':
      return {
        id: `low-${productId}`,
        severity: 'warning',
        title: `${name.en} low stock`,
        titleAr: `مخزون منخفض ${name.ar}`,
        description: `Quantity ${quantityOnHand} ≤ min ${minStock}`,
        descriptionAr: `الكمية ${quantityOnHand}`,
      }
    // The id is that of the batch, since one product can have several batches that expire, each
    // with its own alert.
    case 'expiring':
      return {
        id: `exp-${batchId}`,
        severity: 'warning',
        title: `${name.en} expiring soon`,
        titleAr: `قرب انتهاء ${name.ar}`,
        description: `Batch expires ${timeText(expiresAt, 'en-GB')}`,
        descriptionAr: `تنتهي ${timeText(expiresAt, 'ar-u-nu-latn')}`,
      }
  }
}

/**
 * One alert for the whole queue, hence the fixed id. The caller adds createdAt and leaves the
 * alert out when nothing is pending.
 */
export const eInvoicesAlert = (pending: number): Omit<PosSyncAlert, 'createdAt'> => ({
  id: 'zatca-pending',
  severity: 'warning',
  kind: 'zatca',
  entityType: 'zatca',
  title: `${pending} invoices pending`,
  titleAr: `${pending} فواتير معلقة`,
  description: 'ZATCA queue',
  descriptionAr: 'قائمة انتظار هيئة الزكاة',
})

/**
 * Uses the time zone of the process: 21:20 UTC on 11 March is 00:20 on 12 March in Riyadh. The
 * extension "nu-latn" keeps Latin digits in the Arabic text.
 */
const timeText = (iso: string, locale: string): string =>
  new Date(iso).toLocaleString(locale, { dateStyle: 'full', timeStyle: 'long' })

import type { BoughtProduct, DraftLine } from './purchase-draft.ts'

export const TEA: BoughtProduct = {
  id: 'tea',
  sku: 'TEA',
  name: 'Tea',
  nameAr: null,
  offeredPrice: 10,
  taxRate: 15,
  taxCategory: 'S',
  trackExpiry: false,
}

/** One tea as it is added, unless the entries say otherwise. */
export const draftLine = (entries: Partial<DraftLine> = {}): DraftLine => ({
  product: TEA,
  quantity: '1',
  unitPrice: '10',
  recovery: '',
  producedAt: '',
  expiresAt: '',
  batchNumber: '',
  ...entries,
})

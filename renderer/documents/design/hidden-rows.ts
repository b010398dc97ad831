import type { Label } from '#common/label.ts'
import { designLabels } from './design-labels.ts'
import { lacksBuyerVat, type PreviewEdits } from './preview-edits.ts'
import type { SheetField } from './sheet/field-keys.ts'
import { PLACEHOLDER } from './sheet/sheet-editor.ts'

interface HiddenRow {
  readonly key: SheetField
  readonly label: Label
  /** The value that makes the row appear. */
  readonly text: string
}

const BUYER_NAME = { key: 'buyerName', label: designLabels.addBuyerName, text: PLACEHOLDER } as const
const BUYER_CR = { key: 'buyerCr', label: designLabels.addBuyerCr, text: PLACEHOLDER } as const
const BUYER_ADDRESS = { key: 'buyerAddress', label: designLabels.addBuyerAddress, text: PLACEHOLDER } as const
const TABLE = { key: 'tableNumber', label: designLabels.addTable, text: `T-${PLACEHOLDER}` } as const

/** The rows that the document leaves out for being blank, so that there is no field to type them into. */
export function hiddenRows(edits: PreviewEdits): HiddenRow[] {
  const ofStandard = lacksBuyerVat(edits) ? [] : [BUYER_CR, BUYER_ADDRESS]
  const ofBuyer = edits.invoiceKind === 'standard' ? ofStandard : [BUYER_NAME]
  return [...ofBuyer, TABLE].filter(({ key }) => edits[key]?.trim() === '')
}

/*
 * Turns each format that the receipt schema allows into a select option, so a new format also
 * needs a label in `common`.
 */
import { type ReceiptFormat, receiptFormatSchema } from '#contract/printing.ts'
import { common } from '#renderer/ui/common-labels.ts'
import type { Label } from '#renderer/ui/language.ts'
import type { Option } from '#renderer/ui/select.tsx'

export const formatOptions = (t: (label: Label) => string): Option<ReceiptFormat>[] =>
  receiptFormatSchema.options.map(value => ({ value, text: t(common[value]) }))

import type { VatReturn } from '#contract/accounting-statements.ts'
import { common } from '#renderer/ui/common-labels.ts'
import type { Label } from '#renderer/ui/language.ts'
import { accounting } from '../accounting-labels.ts'
import type { Filter } from '../books.ts'
import type { Translate } from '../names.ts'
import { periodText } from '../period.ts'
import { amounts, columnsOf, type Statement } from './statement.ts'

export function vatReturn(vat: VatReturn, asked: Filter, t: Translate): Statement {
  const cells = (label: Label, cents: number) => [t(label), ...amounts(cents)]
  return {
    title: t(accounting.repVat),
    subtitle: periodText(asked, t),
    fileName: 'vat-return',
    sheets: [
      {
        columns: columnsOf(t, [accounting.description_], [common.amount]),
        rows: [
          { cells: cells(accounting.taxableSales, vat.taxableSalesCents) },
          { cells: cells(accounting.salesReturns, vat.salesReturnsCents) },
          { cells: cells(accounting.netTaxableSales, vat.netTaxableSalesCents), look: 'total' },
          { cells: cells(accounting.outputVat, vat.outputVatCents), look: 'total' },
          { cells: cells(accounting.inputVat, vat.inputVatCents), look: 'total' },
        ],
        footer: cells(accounting.netVat, vat.netVatPayableCents),
      },
    ],
  }
}

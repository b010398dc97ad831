import type { VatReturn } from '#contract/accounting-statements.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { formatDate } from '#renderer/ui/format-date.ts'
import { fill, type Label } from '#renderer/ui/language.ts'
import { accounting } from '../accounting-labels.ts'
import type { Filter } from '../books.ts'
import type { Translate } from '../names.ts'
import { periodText } from '../period.ts'
import { amounts, columnsOf, type SheetColumn, type Statement } from './statement.ts'

/** What the shop's documents say of the days before the books stands beside them, with the sum that the return needs. */
export function vatReturn(vat: VatReturn, asked: Filter, t: Translate): Statement {
  const { beforeBooks } = vat
  const cells = (label: Label, field: Exclude<keyof VatReturn, 'beforeBooks'>) => {
    const before = beforeBooks ? [beforeBooks[field], vat[field] + beforeBooks[field]] : []
    return [t(label), ...amounts(vat[field], ...before)]
  }
  return {
    title: t(accounting.repVat),
    subtitle: periodText(asked, t),
    fileName: 'vat-return',
    sheets: [
      {
        columns: beforeBooks
          ? columnsSince(beforeBooks.booksBeganAt, t)
          : columnsOf(t, [accounting.description_], [common.amount]),
        rows: [
          { cells: cells(accounting.taxableSales, 'taxableSalesCents') },
          { cells: cells(accounting.salesReturns, 'salesReturnsCents') },
          { cells: cells(accounting.netTaxableSales, 'netTaxableSalesCents'), look: 'total' },
          { cells: cells(accounting.outputVat, 'outputVatCents'), look: 'total' },
          { cells: cells(accounting.inputVat, 'inputVatCents'), look: 'total' },
        ],
        footer: cells(accounting.netVat, 'netVatPayableCents'),
      },
    ],
  }
}

const columnsSince = (booksBeganAt: string, t: Translate): SheetColumn[] => [
  ...columnsOf(t, [accounting.description_]),
  { kind: 'money', label: fill(t(accounting.booksSince), { date: formatDate(booksBeganAt) }) },
  ...columnsOf(t, [], [accounting.beforeBooks, common.total]),
]

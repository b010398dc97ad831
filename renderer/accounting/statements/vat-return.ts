/*
 * Turns the answer for a VAT return into a statement with one sheet of two, three or four columns.
 * The columns and the cells of each row follow the same two conditions, beforeBooks and hasTotal,
 * and must change together, since the table matches them by position.
 */
import type { VatReturn } from '#contract/accounting-statements.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { formatDate } from '#renderer/ui/format-date.ts'
import { fill, type Label } from '#renderer/ui/language.ts'
import { accounting } from '../accounting-labels.ts'
import type { Filter } from '../books.ts'
import type { Translate } from '../names.ts'
import { periodText } from '../period.ts'
import { amounts, columnsOf, type Statement } from './statement.ts'

/**
 * What the shop's documents say of the days before the books stands beside them, with the total that the return needs. There
 * is none where those days are in the books as well.
 */
export function vatReturn(vat: VatReturn, asked: Filter, t: Translate): Statement {
  const { beforeBooks } = vat
  // Where the earlier days are in the books too, a sum would count them twice, so the total column
  // is left out.
  const hasTotal = beforeBooks !== undefined && !beforeBooks.isInBooksToo
  // Gives one row in column order: label, books, then the earlier documents and the total where
  // they exist. The sum is made in cents before the conversion, so 10000 and 2500 give the cells
  // for 10000, 2500 and 12500.
  const cells = (label: Label, field: Exclude<keyof VatReturn, 'beforeBooks'>) => {
    const before = beforeBooks ? [beforeBooks[field]] : []
    const total = hasTotal ? [vat[field] + beforeBooks[field]] : []
    return [t(label), ...amounts(vat[field], ...before, ...total)]
  }
  // No isBalanced is given, so the page shows no badge.
  return {
    title: t(accounting.repVat),
    subtitle: periodText(asked, t),
    fileName: 'vat-return',
    sheets: [
      {
        columns: beforeBooks
          ? [
              ...columnsOf(t, [accounting.description_], [accounting.books]),
              {
                kind: 'money',
                label: fill(t(accounting.documentsBefore), { date: formatDate(beforeBooks.booksBeganAt) }),
              },
              ...columnsOf(t, [], hasTotal ? [common.total] : []),
            ]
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

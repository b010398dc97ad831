/*
 * Adds up documents one at a time and turns the sums into a section of labelled amounts. A caller
 * passes each document to add once and then calls finish; the order of documents does not matter,
 * since nothing but sums is kept. Stock is summed from book values and from journal entries, so
 * that finish can show the difference.
 */
import { sumOf } from '#common/sum-of.ts'
import type { ExportSection } from '#contract/table-export.ts'
import { money, ReportSection, text } from './report-section.ts'
import { inventoryCostOf, type ReportedDocument } from './reported-document.ts'

/** The report's first section: its sums after returns, and the stock's movements held against the books. */
export class ReportSummary {
  readonly #cents = {
    tax: 0,
    recoverable: 0,
    gross: 0,
    paid: 0,
    returns: 0,
    acquisition: 0,
    book: 0,
    ledger: 0,
  }
  /**
   * Once false it stays false: a single unknown value makes the whole book sum unknown.
   */
  #isBookKnown = true

  add(document: ReportedDocument): void {
    const { sign, bookValues } = document
    const cents = this.#cents
    cents.tax += sign * document.taxCents
    cents.recoverable += sign * document.recoverableTaxCents
    cents.gross += sign * document.totalCents
    // No sign is needed, because the settlement of a return has 0 paid.
    cents.paid += document.settlement.paidCents
    if (document.kind === 'return') cents.returns += document.totalCents
    cents.acquisition += sign * sumOf(document.lines, inventoryCostOf)
    // Book values are added as they stand, without the sign. A null counts as 0 here, and finish
    // then withholds the sum.
    cents.book += sumOf(bookValues, value => value ?? 0)
    if (bookValues.includes(null)) this.#isBookKnown = false
    // Debit less credit gives the direction by itself: an inventory credit of 8000 cents lowers
    // the sum by 8000.
    for (const line of document.entries.flatMap(entry => entry.lines))
      if (line.accountSystemKey === 'inventory') cents.ledger += line.debitCents - line.creditCents
  }

  finish(): ExportSection {
    const { tax, recoverable, gross, paid, returns, acquisition, book, ledger } = this.#cents
    return new ReportSection<[label: string, cents: number | null]>('الملخص', [
      text('البيان', ([label]) => label),
      money('المبلغ', ([, cents]) => cents),
    ])
      .add([
        ['صافي المشتريات قبل الضريبة', gross - tax],
        ['ضريبة الموردين بعد المرتجعات', tax],
        ['ضريبة المدخلات القابلة للاسترداد', recoverable],
        ['الإجمالي بعد المرتجعات', gross],
        ['المبالغ المسددة للفواتير المحددة', paid],
        ['قيمة المرتجعات', returns],
        ['تكلفة الاقتناء بعد المرتجعات', acquisition],
        ['صافي المستندات المختارة بعد السداد (السالب رصيد لنا)', gross - paid],
        ['القيمة الدفترية لحركات المخزون المحددة', this.#isBookKnown ? book : null],
        ['تغير المخزون في القيود المرتبطة', ledger],
        ['فرق المخزون والقيود (صفر عند التطابق)', this.#isBookKnown ? book - ledger : null],
      ])
      .finish()
  }
}

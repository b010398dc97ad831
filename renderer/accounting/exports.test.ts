/*
 * Checks what the accounting exports write, by comparing whole tables with a few lines of text.
 * Statements are first built as reports and passed through exportOf, while the ledger, journal,
 * assets, bank and health pages make their tables directly. The written helper flattens both kinds
 * to the same text, so a changed heading, column, sign or footer shows up as a changed line. The
 * last tests cover the wording of entries in Arabic and the reading of the journal page by page
 * while new entries arrive.
 */
import { expect, test } from 'vitest'
import { shellLabel } from '#common/label.ts'
import type { EntrySource, JournalEntrySummary } from '#contract/accounting-results.ts'
import type { ExportTable } from '#contract/table-export.ts'
import type { Label } from '#renderer/ui/language.ts'
import { assetsExport } from './assets/assets-export.ts'
import { reconciliationExport } from './bank/reconciliation-export.ts'
import { type Filter, firstFilter } from './books.ts'
import { healthExport } from './health/health-export.ts'
import { journalExport, readEntries } from './journal/journal-export.ts'
import { ledgerExport } from './ledger/ledger-export.ts'
import { agingReport } from './statements/aging-report.ts'
import { balanceSheet } from './statements/balance-sheet.ts'
import { budgetReport } from './statements/budget-report.ts'
import { cashFlow } from './statements/cash-flow.ts'
import { centerReport } from './statements/center-report.ts'
import { chartOfAccounts } from './statements/chart-of-accounts.ts'
import { incomeStatement } from './statements/income-statement.ts'
import { exportOf } from './statements/statement.ts'
import { trialBalance } from './statements/trial-balance.ts'
import { vatReturn } from './statements/vat-return.ts'

/**
 * The direction picks the language: 'ltr' gives the English texts expected below.
 */
const t = (label: Label) => shellLabel(label, 'ltr')
/**
 * Date counts months from 0, so 2 is March. Noon on the local clock lies twelve hours from either
 * midnight, so the day reads 01/03/2026 on the machine that runs the test.
 */
const NOON = new Date(2026, 2, 1, 12).toISOString()
/**
 * The period is set by hand, but the rest still comes from 9 March 2026. That is why the bank case
 * expects a statement date of 09/03/2026 although the period ends on the 31st.
 */
const MARCH: Filter = { ...firstFilter(new Date(2026, 2, 9)), from: '2026-03-01', to: '2026-03-31' }
/**
 * The code doubles as the id, and the Arabic name is the same throughout, so tests that compare
 * names have to run in English.
 */
const account = (code: string, nameEn: string) => ({ accountId: code, code, nameEn, nameAr: 'حساب' })

/**
 * Takes whole units and derives the net figures, so that the cases can't contradict themselves.
 * vat(1000, 200, 120, 45) has net sales of 80,000 cents and 7,500 payable; vat(300, 100, 30, 60)
 * has more input than output tax and ends at -3,000.
 */
const vat = (sold: number, returned: number, output: number, input: number) => ({
  taxableSalesCents: sold * 100,
  salesReturnsCents: returned * 100,
  netTaxableSalesCents: (sold - returned) * 100,
  outputVatCents: output * 100,
  inputVatCents: input * 100,
  netVatPayableCents: (output - input) * 100,
})

/** A file as lines of text; an empty cell is an underscore. */
const written = (table: ExportTable | undefined): string[] => [
  [table?.fileName, table?.title, table?.subtitle].filter(Boolean).join(' | '),
  ...(table?.sections ?? []).flatMap(({ heading, columns, rows, footer }) => [
    ...(heading ? [`[${heading}]`] : []),
    ...[columns.map(({ label }) => label), ...rows, ...(footer ? [footer] : [])].map(cells =>
      cells.map(cell => cell ?? '_').join(' | '),
    ),
  ]),
]

// Amounts go in as cents and come out as plain numbers: 1250 becomes 12.5. The income statement
// writes costs as negative: 1000 - 100 gives 900, less 400 gives 500, and 500 + 50 + 30 - 300
// gives 280. The VAT return has a Total column (75 and -30 make 45) only if the earlier documents
// are not in the books too; with isInBooksToo true, adding the columns would count them twice. In
// the ageing report a zero is an empty cell in a party's row but a 0 in the footer.
test.each<[ExportTable | undefined, string[]]>([
  [
    exportOf(
      trialBalance(
        {
          balanced: true,
          totalDebitCents: 1250,
          totalCreditCents: 1250,
          rows: [
            {
              ...account('1110', 'Cash'),
              type: 'asset',
              debitCents: 2000,
              creditCents: 750,
              balanceDebitCents: 1250,
              balanceCreditCents: 0,
            },
          ],
        },
        { ...MARCH, from: '' },
        t,
      ),
    ),
    [
      'trial-balance | Trial balance | … — 31/03/2026',
      'Code | Name | Debit | Credit',
      '1110 | Cash | 12.5 | _',
      'Total | _ | 12.5 | 12.5',
    ],
  ],
  [
    exportOf(
      incomeStatement(
        {
          rows: [
            {
              ...account('4100', 'Sales'),
              type: 'revenue',
              systemKey: 'sales_revenue',
              amountCents: 100_000,
            },
            {
              ...account('4200', 'Returns'),
              type: 'revenue',
              systemKey: 'sales_returns',
              amountCents: -10_000,
            },
            { ...account('4300', 'Other'), type: 'revenue', systemKey: 'other_income', amountCents: 5000 },
            { ...account('4400', 'Sublet'), type: 'revenue', systemKey: null, amountCents: 3000 },
            { ...account('5100', 'Goods'), type: 'expense', systemKey: 'cogs', amountCents: 40_000 },
            { ...account('5400', 'Rent'), type: 'expense', systemKey: null, amountCents: 30_000 },
          ],
          revenueCents: 98_000,
          expenseCents: 70_000,
          cogsCents: 40_000,
          salesRevenueCents: 90_000,
          otherIncomeCents: 8000,
          grossProfitCents: 50_000,
          netProfitCents: 28_000,
        },
        MARCH,
        t,
      ),
    ),
    [
      'income-statement | Profit & loss | 01/03/2026 — 31/03/2026',
      'Account | Amount',
      'Sales | 1000',
      'Returns | -100',
      'Revenue | 900',
      'Cost of goods sold | -400',
      'Gross profit | 500',
      'Other | 50',
      'Sublet | 30',
      'Rent | -300',
      'Net profit | 280',
    ],
  ],
  [
    exportOf(
      vatReturn(
        {
          ...vat(1000, 200, 120, 45),
          beforeBooks: { ...vat(300, 100, 30, 60), booksBeganAt: NOON, isInBooksToo: false },
        },
        MARCH,
        t,
      ),
    ),
    [
      'vat-return | VAT return | 01/03/2026 — 31/03/2026',
      'Description | Books | Documents before 01/03/2026 | Total',
      'Taxable sales | 1000 | 300 | 1300',
      'Sales returns | 200 | 100 | 300',
      'Net taxable sales | 800 | 200 | 1000',
      'Output VAT | 120 | 30 | 150',
      'Input VAT | 45 | 60 | 105',
      'Net VAT payable | 75 | -30 | 45',
    ],
  ],
  [
    exportOf(
      vatReturn(
        {
          ...vat(300, 100, 30, 60),
          beforeBooks: { ...vat(300, 100, 30, 60), booksBeganAt: NOON, isInBooksToo: true },
        },
        MARCH,
        t,
      ),
    ),
    [
      'vat-return | VAT return | 01/03/2026 — 31/03/2026',
      'Description | Books | Documents before 01/03/2026',
      'Taxable sales | 300 | 300',
      'Sales returns | 100 | 100',
      'Net taxable sales | 200 | 200',
      'Output VAT | 30 | 30',
      'Input VAT | 60 | 60',
      'Net VAT payable | -30 | -30',
    ],
  ],
  [
    exportOf(
      balanceSheet(
        {
          assets: [{ ...account('1110', 'Cash'), amountCents: 500 }],
          liabilities: [],
          equity: [{ ...account('3100', 'Capital'), amountCents: 300 }],
          currentEarningsCents: 200,
          balanced: true,
          totalAssetsCents: 500,
          totalLiabilitiesCents: 0,
          totalEquityCents: 500,
        },
        MARCH,
        t,
      ),
    ),
    [
      'balance-sheet | Balance sheet | As of: 31/03/2026',
      ...['[Assets]', 'Account | Amount', '1110 — Cash | 5', 'Total | 5'],
      ...['[Liabilities]', 'Account | Amount', 'Total | 0'],
      ...['[Equity]', 'Account | Amount', '3100 — Capital | 3', 'Current period earnings | 2', 'Total | 5'],
    ],
  ],
  [
    exportOf(
      agingReport('supplier')(
        {
          parties: [
            {
              partyId: 's1',
              name: 'Dairy',
              currentCents: 100,
              d30Cents: 0,
              d60Cents: 0,
              d90Cents: 0,
              over90Cents: 50,
              totalCents: 150,
            },
          ],
          totals: {
            currentCents: 100,
            d30Cents: 0,
            d60Cents: 0,
            d90Cents: 0,
            over90Cents: 50,
            totalCents: 150,
          },
        },
        MARCH,
        t,
      ),
    ),
    [
      'payables-aging | Supplier ageing | As of: 31/03/2026',
      'Party | 0-30 | 31-60 | 61-90 | 91-120 | 120+ | Total',
      'Dairy | 1 | _ | _ | _ | 0.5 | 1.5',
      'Total | 1 | 0 | 0 | 0 | 0.5 | 1.5',
    ],
  ],
  [
    exportOf(
      cashFlow(
        {
          openingCents: 1000,
          operatingCents: 250,
          investingCents: 0,
          financingCents: 0,
          netChangeCents: 250,
          closingCents: 1250,
          reconciles: true,
          rows: [{ category: 'operating', sourceType: 'sale', inflowCents: 250, outflowCents: 0 }],
        },
        { ...MARCH, from: '', to: '' },
        t,
      ),
    ),
    [
      'cash-flow | Cash flow | All periods',
      'Source | Inflow | Outflow | Total',
      'Opening cash | _ | _ | 10',
      'Operating activities | _ | _ | 2.5',
      '\u00a0\u00a0Sale | 2.5 | _ | _',
      'Investing activities | _ | _ | 0',
      'Financing activities | _ | _ | 0',
      'Net change in cash | _ | _ | 2.5',
      'Closing cash | _ | _ | 12.5',
    ],
  ],
  [
    exportOf(
      budgetReport(
        {
          rows: [
            {
              ...account('5400', 'Rent'),
              type: 'expense',
              budgetCents: 500,
              actualCents: 700,
              varianceCents: 200,
            },
          ],
          budgetProfitCents: -500,
          actualProfitCents: -700,
        },
        { ...MARCH, budgetMonth: 3 },
        t,
      ),
    ),
    [
      'budget-vs-actual | Budget vs actual | Year 2026 — Period 3',
      'Account | Budget | Actual | Variance',
      '5400 — Rent | 5 | 7 | 2',
      'Budgeted profit / Actual profit | -5 | -7 | _',
    ],
  ],
  [
    exportOf(
      centerReport(
        {
          rows: [
            { id: 'c1', code: 'A', name: 'Olaya', revenueCents: 300, expenseCents: 100, profitCents: 200 },
            { id: null, code: '', name: '', revenueCents: 0, expenseCents: 50, profitCents: -50 },
          ],
        },
        MARCH,
        t,
      ),
    ),
    [
      'cost-centres | Cost centres | 01/03/2026 — 31/03/2026',
      'Cost centre | Revenue | Expenses | Profit',
      'A — Olaya | 3 | 1 | 2',
      'Unallocated | 0 | 0.5 | -0.5',
    ],
  ],
  [
    exportOf(
      chartOfAccounts(
        [
          {
            id: 'a',
            code: '1110',
            nameEn: 'Cash',
            nameAr: 'الصندوق',
            type: 'asset',
            normalSide: 'debit',
            parentId: null,
            systemKey: null,
            isPostable: true,
            isActive: false,
            isSystem: false,
          },
        ],
        MARCH,
        t,
      ),
    ),
    ['chart-of-accounts | Chart of accounts', 'Code | Name | Type', '1110 | Cash (—) | Asset'],
  ],
  [
    ledgerExport(
      {
        account: { ...account('1110', 'Cash'), id: 'a', normalSide: 'debit' },
        openingCents: 0,
        closingCents: 250,
        rows: [
          {
            entryNumber: 7,
            date: NOON,
            description: 'Sale INV-1',
            sourceType: 'sale',
            memo: null,
            debitCents: 250,
            creditCents: 0,
            runningCents: 250,
          },
        ],
      },
      MARCH,
      t,
    ),
    [
      'ledger-1110 | Ledger — 1110 Cash | 01/03/2026 — 31/03/2026',
      'Date | No. | Description | Debit | Credit | Balance',
      '_ | _ | Opening | _ | _ | 0',
      '01/03/2026 | 7 | Sale INV-1 | 2.5 | _ | 2.5',
      '_ | _ | Closing | _ | _ | 2.5',
    ],
  ],
  [
    assetsExport(
      (['active', 'disposed'] as const).map(status => ({
        id: status,
        name: 'Oven',
        costCents: 900,
        salvageCents: 0,
        usefulLifeMonths: 9,
        status,
        purchaseDate: NOON,
        fundedFrom: 'cash',
        depreciatedMonths: 1,
        accumulatedCents: 100,
        bookValueCents: 800,
      })),
      MARCH,
      t,
    ),
    [
      'fixed-assets | Fixed assets',
      'Name | Purchase date | Cost | Accumulated | Book value | Status',
      'Oven | 01/03/2026 | 9 | 1 | 8 | _',
      'Oven | 01/03/2026 | 9 | 1 | 8 | Disposed',
      'Total | _ | 18 | 2 | 16 | _',
    ],
  ],
  [
    reconciliationExport(
      {
        bookBalanceCents: 123_450,
        clearedBalanceCents: 0,
        open: [
          {
            lineId: 'l',
            entryNumber: 4,
            date: NOON,
            description: 'Rent',
            sourceType: 'manual',
            amountCents: -500,
          },
        ],
        history: [{ id: 'r', statementDate: NOON, statementBalanceCents: 0, createdAt: NOON }],
      },
      MARCH,
      t,
    ),
    [
      'bank-reconciliation | Bank reconciliation — Bank | Statement date: 09/03/2026 · Book balance: 1,234.50 · Already reconciled: 0.00',
      ...['[Open items]', 'Date | No. | Description | Balance', '01/03/2026 | 4 | Rent | -5'],
      ...['[Previous reconciliations]', 'Statement date | Statement ending balance', '01/03/2026 | 0'],
    ],
  ],
  [
    healthExport(
      {
        status: {
          enabled: true,
          cutoverAt: NOON,
          lockedThrough: NOON,
          closedYear: null,
          pendingFailures: 0,
          defaultCostCenterId: null,
        },
        integrity: {
          enabled: true,
          pendingFailures: 1,
          healthy: false,
          checks: [{ id: 'inventory', ok: false, ledgerCents: 100, expectedCents: 0 }],
        },
        failures: [
          { id: 'f', sourceType: 'sale', sourceId: 's1', error: 'No cost.', attempts: 1, updatedAt: NOON },
        ],
        monthCloses: [
          { id: 'm', year: 2026, month: 2, closedAt: NOON, reopenedAt: null, reopenReason: null },
        ],
      },
      MARCH,
      t,
    ),
    [
      'ledger-integrity | Health | Closed through: 01/03/2026',
      'Description | Ledger | Expected | Status',
      'Inventory account = stock value | 1 | 0 | ✗',
      ...['[Documents that failed to post]', 'Source | Ref. | Description', 'sale | s1 | No cost.'],
      ...['[Closing history]', 'Month | closed | reopened | Reason for reopening (kept in the audit log)'],
      'February 2026 | 01/03/2026 | _ | _',
    ],
  ],
])('the file of case %#', (table, lines) => expect(written(table)).toEqual(lines))

/**
 * The first line takes the debit of 250 and each further one a credit of 250, so the entry
 * balances only with two lines. Larger counts serve the paging test, where just the number of
 * lines matters. The id follows the number, which makes entries distinct.
 */
const entryOf = (number: number, lineCount = 2): JournalEntrySummary => ({
  id: `e${number}`,
  number,
  entryDate: NOON,
  description: 'Rent',
  sourceType: 'manual',
  sourceId: null,
  reversesId: null,
  reversedById: null,
  canBeReversed: true,
  reference: null,
  attachment: null,
  totalCents: 250,
  lines: Array.from({ length: lineCount }, (_, index) => ({
    accountId: 'a',
    accountCode: '5400',
    accountNameAr: 'مصروف',
    accountNameEn: 'Rent',
    memo: null,
    debitCents: index === 0 ? 250 : 0,
    creditCents: index === 0 ? 0 : 250,
    partyType: null,
    partyId: null,
  })),
})

// Number, date and description are left empty from the second row on, so a reader sees where an
// entry begins. The amounts stand in each row, and the footer adds them up: two entries of 250
// cents make 5 on either side. The entries keep the order in which they were given, here 2 before
// 1.
test('what the lines of an entry share stands in its first row', () => {
  expect(written(journalExport([entryOf(2), entryOf(1)], MARCH, t))).toEqual([
    'journal | Journal | 01/03/2026 — 31/03/2026',
    'No. | Date | Description | Ref. | Account | Debit | Credit',
    '2 | 01/03/2026 | Rent | _ | 5400 — Rent | 2.5 | _',
    '_ | _ | _ | _ | 5400 — Rent | _ | 2.5',
    '1 | 01/03/2026 | Rent | _ | 5400 — Rent | 2.5 | _',
    '_ | _ | _ | _ | 5400 — Rent | _ | 2.5',
    '_ | _ | _ | _ | Total | 5 | 5',
  ])
})

// The source type decides whether a text is translated, not its words: the manual "Sale of an old
// shelf" stays as typed although it begins like a sale. A document number such as INV-7 is carried
// over, and a reversal translates only its own part and leaves the description of the reversed
// entry alone.
test.each<[EntrySource, string, string]>([
  ['customer_payment', 'Customer payment', 'سداد عميل'],
  ['sale_return', 'Sale return INV-7', 'مرتجع بيع INV-7'],
  ['cash_tx', 'Cash expense', 'مصروف نقدي'],
  ['stock_move', 'Stock adjustment', 'تسوية مخزون'],
  ['shift_diff', 'Shift cash difference', 'فرق نقدية الوردية'],
  ['reversal', 'Reversal of #37: Sale of May', 'عكس القيد رقم 37: Sale of May'],
  ['manual', 'Sale of an old shelf', 'Sale of an old shelf'],
])('in Arabic, the text of %s "%s" is "%s"', (sourceType, description, text) => {
  const inArabic = (label: Label) => shellLabel(label, 'rtl')
  // The fields that a ledger row and an open bank line have in common; the journal takes its entry
  // from entryOf instead.
  const entry = { sourceType, description, entryNumber: 1, date: NOON, memo: null }
  const amounts = { debitCents: 100, creditCents: 0, runningCents: 100 }
  // Without "as const" normalSide would widen to string and no longer fit the ledger's type.
  const cash = { ...account('1110', 'Cash'), id: 'a', normalSide: 'debit' } as const
  const ledger = { account: cash, openingCents: 0, closingCents: 100, rows: [{ ...entry, ...amounts }] }
  const open = [{ ...entry, lineId: 'l', amountCents: 100 }]
  const bank = { bookBalanceCents: 100, clearedBalanceCents: 0, open, history: [] }
  // The same entry has to read alike in the three files. The ledger puts its opening balance in
  // row 0, so its entry is in row 1; the other two begin with the entry. As a row is an array,
  // toContain asks for a cell equal to the whole text, so a cell that merely includes it would
  // fail.
  for (const table of [
    journalExport([{ ...entryOf(1), sourceType, description }], MARCH, inArabic),
    ledgerExport(ledger, MARCH, inArabic),
    reconciliationExport(bank, MARCH, inArabic),
  ])
    expect(table.sections[0]?.rows[table.fileName.startsWith('ledger') ? 1 : 0]).toContain(text)
})

// Full pages hold 200 entries, as the last case shows: three pages give 600. There, 100 lines per
// entry make 60,000 lines after the third page, and reading stops although 4,400 entries are left.
// In the second case the pages overlap, and still each entry may appear only once.
test.each([
  [200, 0, 2, 1, 200],
  [450, 3, 2, 3, 450],
  // no file holds so many lines, so the rest isn't asked for
  [5000, 0, 100, 3, 600],
])(
  'of %i entries, with %i new ones posted after each page, of %i lines each, %i pages are read',
  async (count, posted, lineCount, pages, read) => {
    // Starts short by one batch, since the fake service adds a batch before it answers. The first
    // page thus sees exactly count entries.
    let [last, asked] = [count - posted, 0]
    // Stands in for the service: it lists entries from the newest down and counts pages from 1.
    // Its total grows with the new entries, so a reader can't rely on the first total it got.
    const entries = await readEntries(async ({ page, pageSize }) => {
      last += posted
      asked++
      // The number of the newest entry on this page. With 450 entries and 3 new ones each time,
      // page 1 runs from 450 to 251, page 2 from 453 - 200 = 253 to 54, and page 3 from 456 - 400
      // = 56 to 1. So 253 to 251 and 56 to 54 come twice.
      const first = last - (page - 1) * pageSize
      const items = Array.from({ length: Math.min(pageSize, first) }, (_, i) => entryOf(first - i, lineCount))
      return { items, total: last, page, pageSize }
    })
    // Catches a reader that asks for one page too many, which the numbers alone wouldn't show.
    expect(asked).toBe(pages)
    // The numbers must fall by one from count without gaps or repeats: 450 to 1 in the second
    // case, 5000 to 4401 in the third. Entries posted after the first page are not expected.
    expect(entries.map(({ number }) => number)).toEqual(Array.from({ length: read }, (_, i) => count - i))
  },
)

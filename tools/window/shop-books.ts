/*
 * Fills a shop's accounting with example records through the page's desktop API. `keepBooks` first
 * enables the books, then makes two sales, and last runs `fillInPage` for the rest. The answer of
 * `enableInPage` decides whether the other steps run at all, so the examples aren't added twice.
 */
import type { Page } from './page.ts'
import { sell } from './shop-sales.ts'

/**
 * Starts the books of a shop and fills them: sales, entries by hand, assets, a cost centre and a budget. Does
 * nothing when there are books already. The shelves must be stocked, and the owner signed in.
 */
export async function keepBooks(page: Page): Promise<void> {
  const isNew = await page.evaluate<boolean>(`(${enableInPage})()`)
  if (!isNew) return
  await sell(page, { goods: { 'MILK-1L': 3, LABNEH: 1 }, payments: [{ method: 'cash', amount: 50 }] })
  await sell(page, { goods: { 'BUTTER-2': 2 }, payments: [{ method: 'card', amount: 27 }] })
  await page.evaluate(`(${fillInPage})()`)
}

// these functions are serialized and run in the page, so they must not use outer variables

async function enableInPage(): Promise<boolean> {
  if (!desktopApi) throw new Error('The page has no desktop API')
  const { accounting } = desktopApi
  // Asked before enabling, so that the opening balances of existing books are left alone.
  if ((await accounting.status()).enabled) return false
  await accounting.enable({ openingCash: 2_500, openingBank: 184_250.75 })
  return true
}

async function fillInPage(): Promise<void> {
  if (!desktopApi) throw new Error('The page has no desktop API')
  const { accounting } = desktopApi
  const accounts = await accounting.accounts()
  // Accounts are found by their key, since ids are known only at run time. A missing one throws
  // before anything is posted to it.
  const idOf = (systemKey: string) => {
    const account = accounts.find(account => account.systemKey === systemKey)
    if (!account) throw new Error(`The chart has no account ${systemKey}`)
    return account.id
  }
  const date = new Date().toISOString()
  const center = await accounting.createCostCenter({ code: 'OLAYA', name: 'فرع العليا' })
  await accounting.createCostCenter({ code: 'ONLINE', name: 'Online orders' })
  // Posts two lines that balance: 412.5 from `cash` to `general_expense` debits the expense and
  // credits cash with the same amount. Only the debit line carries the cost centre, and only an
  // entry with a reference gets an attachment.
  const post = (description: string, from: string, to: string, amount: number, reference?: string) =>
    accounting.postManual({
      date,
      description,
      reference,
      attachment: reference
        ? { fileName: 'عقد الإيجار.pdf', mimeType: 'application/pdf', dataBase64: btoa('%PDF-1.4\n%%EOF\n') }
        : undefined,
      lines: [
        { accountId: idOf(to), debit: amount, credit: 0, costCenterId: center.id },
        { accountId: idOf(from), debit: 0, credit: amount },
      ],
    })
  await post('إيجار المحل، الربع الأول', 'bank', 'general_expense', 18_000, 'IJ-2291')
  const wrong = await post('Electricity', 'cash', 'general_expense', 412.5)
  // Needs the id of the entry just posted, and leaves the books with a reversed entry as well as a
  // standing one.
  await accounting.reverse({ entryId: wrong.id, reason: 'Paid by card' })

  // A year counts as 365 days, so `years(2)` lies 730 days back, whatever leap days there were.
  const years = (count: number) => new Date(Date.now() - count * 365 * 86_400_000).toISOString()
  const life = { salvage: 0, usefulLifeMonths: 60 }
  const fridge = { ...life, name: 'ثلاجة عرض بثلاثة أبواب', cost: 14_500, purchaseDate: years(2) }
  // Bought two years ago, so it is funded from `opening`; the van, bought today, is funded from
  // `bank`.
  await accounting.createAsset({ ...fridge, fundedFrom: 'opening' })
  const van = { ...life, name: 'Delivery van', cost: 62_000, vat: 9_300, purchaseDate: date }
  await accounting.createAsset({ ...van, fundedFrom: 'bank' })
  // Takes at most four accounts, whose budgets fall in steps: 24,000, 19,500, 15,000 and 10,500.
  const budgeted = accounts.filter(({ isPostable, type }) => isPostable && type === 'expense').slice(0, 4)
  await accounting.setBudget({
    year: new Date().getFullYear(),
    lines: budgeted.map(({ id }, index) => ({ accountId: id, amount: 24_000 - index * 4_500 })),
  })
}

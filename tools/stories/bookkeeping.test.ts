/*
 * Follows an owner through the accounting screens in one running application, from the opening
 * balances to bank reconciliation. The helpers share one page and one set of books, and the
 * expected figures add up what earlier steps posted, so neither their order nor their amounts can
 * change alone. The page is in Arabic except between the two direction switches, where the
 * statements and the exported trial balance are read in English. The last step reads the same
 * screens under two system regions and expects equal text.
 */
import { readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { read, utils } from '@e965/xlsx'
import { expect, test } from 'vitest'
import { localDayOf } from '#common/local-day-of.ts'
import { accountingMessages } from '#contract/messages/accounting-messages.ts'
import { labelOf } from '#contract/messages/message.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { accounting } from '#renderer/accounting/accounting-labels.ts'
import { settingsFields } from '#renderer/settings/settings-labels.ts'
import { getShellRoute } from '#renderer/shell/routes.ts'
import { daysLater } from '#renderer/ui/calendar-days.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { dateLabels } from '#renderer/ui/date-labels.ts'
import { dateText } from '#renderer/ui/date-text.ts'
import type { Label } from '#renderer/ui/language.ts'
import { type RunningApplication, startApplication } from '../window/application.ts'
import type { Page } from '../window/page.ts'
import type { Part } from '../window/part.ts'
import { sell } from '../window/shop-sales.ts'
import { employ, signIn, stockShelves } from '../window/small-shop.ts'
import { shownPath } from '../wine/windows-command.ts'

/**
 * Accounts as the Arabic page writes them, with code and name.
 */
const CASH = '1110 — الصندوق'
const RECEIVABLES = '1200 — العملاء (ذمم مدينة)'

test('an owner starts the books, posts an invoice, reads every statement, budgets, and buys an oven', async () => {
  const folder = temporaryFolder()
  // TMPDIR points to a folder the test knows, because the copy of an attached invoice is looked
  // for there later.
  const environment = { TMPDIR: folder, LANGUAGE: 'en_US' } // where the month comes first
  await using application = await startApplication({
    folder: temporaryFolder(),
    track: 'retail',
    environment,
  })
  const { page } = application
  await employ(page)
  await signIn(page)
  await stockShelves(page)
  await page.click('button', getShellRoute('accounting').label.ar)
  await page.type('textbox', accounting.openingCash.ar, '9000')
  await page.type('textbox', accounting.openingBank.ar, '20000')
  await page.click('button', accounting.enable.ar)
  // The amounts are repeated in a question, and the books start only when it is confirmed too.
  const question = page.within('dialog', accounting.setupTitle.ar)
  await question.see('9,000.00 ريال في الصندوق')
  await question.click('button', accounting.enable.ar)

  await postByKeyboard(page, folder)
  await trade(page)
  await page.click('button', `${settingsFields.switchDirection.ar} RTL`)
  await readStatements(page)
  await saveTrialBalance(application, join(folder, 'ميزان.xlsx'))
  await page.click('button', `${settingsFields.switchDirection.en} LTR`)
  await changeBudget(page)
  await buyAndScrap(page)
  await reconcileCards(page)
  await compareRegions(page)
})

/**
 * Finds the tab by its Arabic label, so it can't be used while the page is in English.
 */
const openTab = (page: Page, { ar }: Label): Promise<void> =>
  page.within('group', accounting.title.ar).click('button', ar)

/**
 * Posts 750.50 for repairs without the mouse, is refused for its credit account, corrects that and
 * saves. The first entry written by hand is number 2.
 */
async function postByKeyboard(page: Page, folder: string): Promise<void> {
  const invoice = join(folder, 'فاتورة.pdf')
  writeFileSync(invoice, '%PDF-1.4 oven door')
  // Describes the dialog before it is open. It is looked up at each use, so the same constant
  // serves each time the form is reopened.
  const form = page.within('dialog', accounting.newEntry.ar)
  await page.click('button', accounting.newEntry.ar)
  await form.see('#2')
  await form.upload(accounting.attachInvoice.ar, invoice)
  await form.see('فاتورة.pdf')
  // Enter goes on to the next field, and never sends the form
  await page.typeByHand('Enter', ...'Repairs', 'Enter', 'Enter')
  // On the first line the amount follows two Enters and lands in the debit of 5400. The next line
  // has three Enters before its amount, which passes over the debit and puts 750.50 in the credit
  // of 1200.
  await page.typeByHand(...'5400', 'Enter', 'Enter', ...'750.5', 'Enter', 'Enter', 'Enter')
  await page.typeByHand(...'1200', 'Enter', 'Enter', 'Enter', ...'750.50', 'Enter', 'Enter')
  await form.see(accounting.balanced.ar)
  // Two Tabs lead from the last field to the save button, and Enter presses it there.
  await page.press('Tab', 'Tab', 'Enter')
  // Account 1200 is a control account for what customers owe, so an entry by hand is refused even
  // though it balances.
  const refusal = labelOf(accountingMessages.controlAccount, '1200').ar
  await form.see(refusal)

  await page.press('Escape')
  // Escape has closed the form but kept the draft: its line for 1200 is still there, and only the
  // account needs changing.
  await page.click('button', accounting.newEntry.ar)
  await form.within('listitem', RECEIVABLES).choose('combobox', accounting.account.ar, CASH)
  await form.click('button', common.save.ar)
  await page.see(`${accounting.saved.ar}#2 Repairs`)
  await page.click('button', accounting.newEntry.ar)
  // After a successful save the form starts empty with the next number, unlike after Escape.
  await form.see('#3')
  await form.gone('Repairs')
  await form.gone(CASH)
  await page.press('Escape')

  // the machine has no display, so the copy for the viewer is written and not shown
  await page.click('button', accounting.openInvoice.ar)
  await page.see(accounting.notOpened.ar)
  // The copy's name begins with the number of the entry it belongs to.
  const copy = readFileSync(join(folder, 'KOLVENPOS-invoices', 'JE-2-فاتورة.pdf'), 'utf8')
  expect(copy).toBe('%PDF-1.4 oven door')
}

/** A cash sale, a credit sale and an unpaid purchase, in amounts whose VAT is easily reckoned. */
async function trade(page: Page): Promise<void> {
  // 23 pieces at 9 make 207, which is 180 and 27 VAT at 15%.
  await sell(page, { goods: { LABNEH: 23 }, payments: [{ method: 'cash', amount: 207 }] })
  const customerId = await page.evaluate<string>(`(async () => {
    const { customers, products, purchases, suppliers } = desktopApi
    const [butter] = (await products.list({ search: 'BUTTER-2' })).items
    const supplier = await suppliers.create({ name: 'Abu Fahd', profile: { vatStatus: 'unregistered' } })
    const lines = [{ productId: butter.id, quantity: 10, unitPrice: 7, vatRecoveryBps: 0 }]
    await purchases.complete({ supplierId: supplier.id, lines })
    return (await customers.create({ name: 'Layla Haddad', creditLimit: 500 })).id
  })()`)
  // 46 pieces at 6.50 make 299, which is 260 and 39 VAT. With the cash sale that gives a revenue
  // of 440 and a VAT of 66, and the sum stays below the credit limit of 500.
  await sell(page, { goods: { 'MILK-1L': 46 }, payments: [{ method: 'credit', amount: 299 }], customerId })
}

/**
 * Each row holds the label of a button to press and then the texts that must appear.
 */
type Views = readonly (readonly [Label, ...string[]])[]

/** The figures are reckoned by hand from the trade, the repairs and the opening balances. */
const TABS: Views = [
  [accounting.tabJournal, '#2', 'Repairs', '750.50'],
  [accounting.tabAccounts, '5500', 'Depreciation expense'],
  [accounting.tabLedger, accounting.chooseAccount.en],
  [accounting.tabAssets, accounting.noRows.en],
  [accounting.tabBank, 'Opening balances', '20,000.00'],
  [accounting.tabHealth, accounting.healthOk.en, '408.51'],
  [accounting.tabReports, accounting.netProfit.en],
]
/**
 * Income is 440 less 253 for the goods, so 187, and less 750.50 for repairs, so -563.50. Assets of
 * 29,164.01 face 136 of debts, which are 70 to the supplier and 66 VAT, and leave 29,028.01. Cash
 * flow starts at 29,000, changes by 207 - 750.50 = -543.50 and ends at 28,456.50. The costs of
 * 1,003.50 are 253 and 750.50 together.
 */
const REPORTS: Views = [
  [accounting.repIncome, '440.00', '(253.00)', '187.00', '(750.50)', '-563.50'],
  [accounting.repBalance, accounting.balanced.en, '29,164.01', '136.00', '29,028.01'],
  [accounting.repVat, '440.00', '66.00'],
  [accounting.repArAging, 'Layla Haddad', '299.00'],
  [accounting.repApAging, 'Abu Fahd', '70.00'],
  [accounting.repCashFlow, accounting.balanced.en, '29,000.00', '207.00', '-543.50', '28,456.50'],
  [accounting.repBudget, '4100 — Sales revenue', '-563.50'],
  [accounting.repCenters, accounting.centerNone.en, '1,003.50', '-563.50'],
]

/**
 * Expects the page in English.
 */
async function readStatements(page: Page): Promise<void> {
  const tabs = page.within('group', accounting.title.en)
  // The button is sought in the given part, but the texts anywhere on the page, since a tab's
  // content lies outside the group of tabs.
  const look = async (part: Part, views: Views) => {
    for (const [label, ...texts] of views) {
      await part.click('button', label.en)
      for (const text of texts) await page.see(text)
    }
  }
  // The last of the tabs is the reports tab, which has to be open before the buttons of the single
  // reports can be pressed.
  await look(tabs, TABS)
  await look(page, REPORTS)
  await tabs.click('button', accounting.tabLedger.en)
  await page.choose('combobox', accounting.account.en, '1110 — Cash on hand')
  // 9,000 at the opening, 207 from the cash sale and 750.50 paid for repairs leave 8,456.50.
  await page.within('row', accounting.closing.en).see('8,456.50')
}

/**
 * Exports the trial balance through the save dialog and reads the file back. Both sides come to
 * 30,167.51.
 */
async function saveTrialBalance({ page, nextDialog }: RunningApplication, file: string): Promise<void> {
  await page.within('group', accounting.title.en).click('button', accounting.tabTrial.en)
  await page.see('30,167.51')
  await page.click('button', 'Excel')
  const dialog = await nextDialog()
  expect(dialog.proposed).toMatch(/trial-balance-[\d-]{10}\.xlsx$/)
  // The file is written only once the dialog is answered, so the message with its path is awaited
  // before reading.
  dialog.accept(file)
  await page.see(accounting.saved.en + shownPath(file))
  const [sheet = {}] = Object.values(read(readFileSync(file)).Sheets)
  // With `header: 1` a row comes as an array of cells. An empty debit shows as a gap between two
  // bars, while a row without a credit simply ends earlier.
  const rows = utils.sheet_to_json<unknown[]>(sheet, { header: 1 }).map(cells => cells.join(' | '))
  // Whatever stands above the column titles is left out. If the titles were missing, `indexOf`
  // would give -1, the slice would start at 0 and the comparison would cover the whole sheet.
  // Opening equity of 29,591.51 is 29,000 in money and 591.51 in stock, and that stock plus 70
  // bought less 253 sold gives the inventory of 408.51.
  expect(rows.slice(rows.indexOf('Code | Name | Debit | Credit') + 1)).toEqual([
    '1110 | Cash on hand | 8456.5',
    '1120 | Bank | 20000',
    '1200 | Accounts receivable | 299',
    '1300 | Inventory | 408.51',
    '2100 | Accounts payable |  | 70',
    '2200 | VAT output |  | 66',
    '3900 | Opening balance equity |  | 29591.51',
    '4100 | Sales revenue |  | 440',
    '5100 | Cost of goods sold | 253',
    '5400 | General expenses | 750.5',
    'Total |  | 30167.51 | 30167.51',
  ])
}

/** The amounts of the others stay, though a budget is saved whole. */
async function changeBudget(page: Page): Promise<void> {
  // Reads this year's budget from the application rather than the screen, as cents under each
  // account's code.
  const stored = () =>
    page.evaluate(`(async () => {
      const { accounts, budget } = desktopApi.accounting
      const chart = await accounts()
      const lines = await budget({ year: ${new Date().getFullYear()} })
      return Object.fromEntries(lines.map(({ accountId, amountCents }) =>
        [chart.find(({ id }) => id === accountId).code, amountCents]))
    })()`)
  await openTab(page, accounting.tabReports)
  await page.click('button', accounting.repBudget.ar)
  const type = async (...keys: string[]) => {
    const form = page.within('dialog', accounting.editBudget.ar)
    await page.click('button', accounting.editBudget.ar)
    await form.see('4100 — ') // the report behind it shows the same account
    await page.typeByHand(...keys)
    await form.click('button', common.save.ar)
  }
  // Two Enters go from 4100 past 4200 to 4300, so 60,000 and 1,200.50 are stored as 6,000,000 and
  // 120,050 cents.
  await type(...'60000', 'Enter', 'Enter', ...'1200.5')
  await expect.poll(stored).toEqual({ 4100: 6_000_000, 4300: 120_050 })
  // Emptying 4100 removes its line, and 4200 gets 10. The amount of 4300 isn't touched and must
  // survive the save.
  await type('Delete', 'Enter', ...'10')
  await expect.poll(stored).toEqual({ 4200: 1000, 4300: 120_050 })
}

/**
 * Buys an oven, trying the date field in its several ways, and scraps it again. The purchase date
 * that is finally saved, 5 March 2026, is looked for again when the regions are compared.
 */
async function buyAndScrap(page: Page): Promise<void> {
  const form = page.within('dialog', accounting.newAsset.ar)
  await openTab(page, accounting.tabAssets)
  await page.click('button', accounting.newAsset.ar)
  await form.type('textbox', common.name.ar, 'Oven')
  await form.type('textbox', common.cost.ar, '5000')
  await form.click('button', dateLabels.openCalendar.ar)
  await form.type('textbox', accounting.assetLife.ar, '48') // the calendar closes, and leaves the focus there
  // without a year, the day of a purchase is the latest such day
  await form.click('textbox', accounting.assetDate.ar)
  await page.typeByHand(...'3112', 'Tab')
  // The year of tomorrow less one: on 1 June 2026 that gives 2025, but on 31 December 2026
  // tomorrow is in 2027, so the day itself counts as the latest.
  const lastDecember = Number(daysLater(localDayOf(new Date()), 1).slice(0, 4)) - 1
  await form.see(dateText(`${lastDecember}-12-31`, 'rtl'))
  await form.click('textbox', accounting.assetDate.ar)
  await page.typeByHand(...'31/2/2026')
  await form.click('button', common.save.ar)
  await form.see(dateLabels.noSuchDate.ar)
  // Typed without a click, so the refused save must have put the focus back in the date field, and
  // the new digits must replace the old text. Alt and the down arrow open the calendar at that
  // month.
  await page.typeByHand(...'040326', 'Alt+ArrowDown')
  await page.within('dialog', dateLabels.openCalendar.ar).see('مارس 2026')
  // In a right-to-left calendar the left arrow goes forward, from the 4th to the 5th.
  await page.press('ArrowLeft', 'Enter')
  await form.see('05 مارس 2026')
  await form.click('button', common.save.ar)
  await page.within('row', 'Oven').see('05/03/2026')
  await page.click('button', `${accounting.dispose.ar} Oven`)
  await page.within('dialog', 'Oven').click('button', accounting.dispose.ar)
  await page.within('row', 'Oven').see(accounting.disposed.ar)

  await page.click('button', accounting.newAsset.ar)
  // The next form shows the useful life of 48 again, but not the name of the last asset.
  await form.see('48')
  await form.gone('Oven')
  await page.press('Escape')
}

/**
 * Three card sales of 9 make the 27 given as the balance of the statement, so all three lines can
 * be reconciled at once and none is left to select.
 */
async function reconcileCards(page: Page): Promise<void> {
  const sale = (amount: number) =>
    sell(page, { goods: { LABNEH: 1 }, payments: [{ method: 'card', amount }] })
  // One sale after the other, as they share the page.
  for (let count = 0; count < 3; count++) await sale(9)
  await openTab(page, accounting.tabBank)
  await page.choose('combobox', accounting.account.ar, accounting.accountCard.ar)
  await page.click('checkbox', accounting.selectAll.ar)
  await page.see(`${accounting.selected.ar} (3)`)
  await page.type('textbox', accounting.statementBalance.ar, '27')
  await page.click('button', accounting.reconcileNow.ar)
  await page.see(accounting.history.ar)
  await page.see(accounting.noRows.ar)
}

/** No date and no figure follows the region of the system. */
async function compareRegions(page: Page): Promise<void> {
  // Opens accounting anew in the given region, and filters the trial balance before it goes to the
  // assets.
  const read = async (region: string) => {
    await page.moveTo(region)
    await page.click('button', getShellRoute('accounting').label.ar)
    await openTab(page, accounting.tabTrial)
    await filterByHand(page)
    await openTab(page, accounting.tabAssets)
    // Waits for the oven's row, so that the text isn't read while the tab is still loading.
    await page.see('05/03/2026')
    return await page.evaluate<string>(`document.querySelector('main').innerText`)
  }
  // The two regions by themselves differ in the order of day and month, so equal text shows that
  // the page uses its own formats.
  expect(await read('ar-SA')).toBe(await read('en-US'))
}

/** What is no date leaves the period as it was, and takes no click from what is pressed next. */
async function filterByHand(page: Page): Promise<void> {
  await page.click('textbox', common.from.ar)
  // The first date is taken as 5 March 2026. 31 February in the second field is refused, and the
  // period keeps its open end.
  await page.typeByHand(...'050326', 'Tab', ...'31/2', 'Tab')
  await page.see('05/03/2026 — …')
  await page.see(dateLabels.noSuchDate.ar)
  // Going back to a date field takes the complaint away.
  await page.click('textbox', common.from.ar)
  await page.gone(dateLabels.noSuchDate.ar)
  // Left unfinished on purpose: the caller's next click on the assets tab has to work at the first
  // try, though it also takes the focus from this field.
  await page.typeByHand(...'31/2')
}

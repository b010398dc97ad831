/*
 * Describes the accounting pages as views, each with the steps that lead to it from anywhere in
 * the application. They are built from one another: a report or a dialog first opens its tab, and
 * a tab first sees to the books and goes to the accounting page. So each can be taken alone and in
 * any order. Run by itself, the module also sets up a shop with trade and purchases to show in
 * them.
 */
import { accounting, entrySources } from '#renderer/accounting/accounting-labels.ts'
import type { Label } from '#renderer/ui/language.ts'
import type { Page } from '../window/page.ts'
import { keepBooks } from '../window/shop-books.ts'
import { buyAndReturn } from '../window/shop-buying.ts'
import { tradeForADay } from '../window/shop-sales.ts'
import { employ, signIn, stockShelves } from '../window/small-shop.ts'
import { further, route } from './common-views.ts'
import { photographAlone } from './photograph-alone.ts'
import { photograph, type View } from './photographer.ts'

/**
 * The whole text of the option to choose in the ledger, number and dash included.
 */
const CASH: Label = { en: '1110 — Cash on hand', ar: '1110 — الصندوق' }

/**
 * `keepBooks` runs at each opening, also when an earlier view has run it, so it must bear being
 * repeated.
 */
const tab = (name: string, label: Label): View => ({
  name,
  async open(page, text) {
    await keepBooks(page)
    await route('accounting').open(page, text)
    await page.within('group', text(accounting.title)).click('button', text(label))
  },
})

const journal = tab('accounting-journal', accounting.tabJournal)
/**
 * The inner tab needs no name, as `further` uses only its `open`; the picture gets the outer name.
 */
const report = (name: string, label: Label): View => further(name, tab('', accounting.tabReports), label)

const entry: View = {
  name: 'accounting-entry',
  async open(page, text) {
    await further('', journal, accounting.newEntry).open(page, text)
    // The typing below names no field and goes wherever the focus is, so the form has to be there
    // first.
    await page.see(text(accounting.chooseAccount))
    // A spread word is typed letter by letter, while `'Enter'` stays whole as one key. Enter also
    // leads from field to field, so an added or dropped one puts all that follows into the wrong
    // place.
    await page.typeByHand('Enter', ...'Repairs', 'Enter', ...'R-17', 'Enter')
    await page.typeByHand(...'5400', 'Enter', ...'Oven door', 'Enter', ...'750.5', 'Enter', 'Enter', 'Enter')
    // 700 against the 750.5 above: the picture shows an entry whose two amounts differ by 50.5.
    await page.typeByHand(...'1110', 'Enter', 'Enter', 'Enter', ...'700', 'Enter')
  },
}

export const ACCOUNTING_VIEWS: readonly View[] = [
  journal,
  entry,
  {
    name: 'accounting-reverse',
    // Entry #1 is the opening one, so later sales and purchases don't change which entry is
    // reversed.
    async open(page, text) {
      await journal.open(page, text)
      await page
        .within('rowgroup', `#1 ${text(entrySources.opening)}`)
        .click('button', text(accounting.reverse))
    },
  },
  further('accounting-new-account', tab('', accounting.tabAccounts), accounting.newAccount),
  further('accounting-edit-budget', report('', accounting.repBudget), accounting.editBudget),
  further('accounting-new-asset', tab('', accounting.tabAssets), accounting.newAsset),
  further('accounting-dispose', tab('', accounting.tabAssets), {
    en: `${accounting.dispose.en} Delivery van`,
    ar: `${accounting.dispose.ar} Delivery van`,
  }),
  tab('accounting-accounts', accounting.tabAccounts),
  tab('accounting-trial', accounting.tabTrial),
  {
    name: 'accounting-ledger',
    async open(page, text) {
      await tab('', accounting.tabLedger).open(page, text)
      await page.choose('combobox', text(accounting.account), text(CASH))
    },
  },
  report('accounting-income', accounting.repIncome),
  report('accounting-balance', accounting.repBalance),
  report('accounting-vat', accounting.repVat),
  report('accounting-customers', accounting.repArAging),
  report('accounting-cash-flow', accounting.repCashFlow),
  report('accounting-budget', accounting.repBudget),
  report('accounting-centers', accounting.repCenters),
  tab('accounting-assets', accounting.tabAssets),
  tab('accounting-bank', accounting.tabBank),
  tab('accounting-health', accounting.tabHealth),
]

// The books alone: `node tools/screenshots/accounting-views.ts ledger` takes the views whose names hold the word.
if (import.meta.main) {
  // Stands apart from the list and goes by `route`, because `tab` would run `keepBooks` before the
  // setup page could be seen.
  const setup: View = {
    name: 'accounting-setup',
    async open(page, text) {
      await route('accounting').open(page, text)
      await page.see(text(accounting.setupTitle))
    },
  }
  // The setup page must be taken before `keepBooks`; the trade and the purchases must be there
  // before the other views.
  await photographAlone('retail', async (page: Page) => {
    await employ(page)
    await signIn(page)
    await stockShelves(page)
    await photograph(page, [setup])
    await keepBooks(page)
    await tradeForADay(page)
    await buyAndReturn(page)
    await photograph(page, ACCOUNTING_VIEWS)
  })
}

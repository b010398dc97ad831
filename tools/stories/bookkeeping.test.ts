import { expect, test } from 'vitest'
import { accountingMessageAr } from '#contract/accounting-messages.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { accounting } from '#renderer/accounting/accounting-labels.ts'
import { getShellRoute } from '#renderer/shell/routes.ts'
import type { Label } from '#renderer/ui/language.ts'
import { startApplication } from '../window/application.ts'
import type { Page } from '../window/page.ts'
import { employ, signIn } from '../window/small-shop.ts'

const CASH = '1110 — الصندوق'
const RECEIVABLES = '1200 — العملاء (ذمم مدينة)'

test('an accountant posts an entry by keyboard, changes a budget, and buys and scraps an oven', async () => {
  await using application = await startApplication({ folder: temporaryFolder(), track: 'retail' })
  const { page } = application
  await employ(page)
  await signIn(page)
  await page.evaluate('desktopApi.accounting.enable({ openingCash: 9000, openingBank: 0 })')
  await page.click('button', getShellRoute('accounting').label.ar)

  await postByKeyboard(page)
  await changeBudget(page)
  await buyAndScrap(page)
})

const openTab = (page: Page, { ar }: Label): Promise<void> =>
  page.within('group', accounting.title.ar).click('button', ar)

async function postByKeyboard(page: Page): Promise<void> {
  const form = page.within('dialog', accounting.newEntry.ar)
  await page.click('button', accounting.newEntry.ar)
  await form.see('#2')
  // Enter goes on to the next field, and never sends the form
  await page.press('Enter', ...'Repairs', 'Enter', 'Enter')
  await page.press(...'5400', 'Enter', 'Enter', ...'750.5', 'Enter', 'Enter', 'Enter')
  await page.press(...'1200', 'Enter', 'Enter', 'Enter', ...'750.50', 'Enter', 'Enter')
  await form.see(accounting.balanced.ar)
  await page.press('Tab', 'Tab', 'Enter')
  const refusal = accountingMessageAr('Account 1200 is a control account and cannot be posted to manually.')
  await form.see(refusal ?? '')

  await page.press('Escape')
  await page.click('button', accounting.newEntry.ar)
  await form.within('listitem', RECEIVABLES).choose('combobox', accounting.account.ar, CASH)
  await form.click('button', accounting.save.ar)
  await page.gone(accounting.entryNo.ar)
  await page.see('Repairs')
  await page.click('button', accounting.newEntry.ar)
  await form.see('#3')
  await form.gone('Repairs')
  await form.gone(CASH)
  await page.press('Escape')
}

/** The amounts of the others stay, though a budget is saved whole. */
async function changeBudget(page: Page): Promise<void> {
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
    await page.click('button', accounting.editBudget.ar)
    await page.see('4100 — ')
    await page.press(...keys)
    await page.within('dialog', accounting.editBudget.ar).click('button', accounting.save.ar)
  }
  await type(...'60000', 'Enter', 'Enter', ...'1200.5')
  await expect.poll(stored).toEqual({ 4100: 6_000_000, 4300: 120_050 })
  await type('Delete', 'Enter', ...'10')
  await expect.poll(stored).toEqual({ 4200: 1000, 4300: 120_050 })
}

async function buyAndScrap(page: Page): Promise<void> {
  const form = page.within('dialog', accounting.newAsset.ar)
  await openTab(page, accounting.tabAssets)
  await page.click('button', accounting.newAsset.ar)
  await form.type('textbox', accounting.name.ar, 'Oven')
  await form.type('textbox', accounting.assetCost.ar, '5000')
  await form.type('textbox', accounting.assetLife.ar, '48')
  await form.click('button', accounting.save.ar)
  await page.click('button', `${accounting.dispose.ar} Oven`)
  await page.within('dialog', 'Oven').click('button', accounting.dispose.ar)
  await page.within('row', 'Oven').see(accounting.disposed.ar)

  await page.click('button', accounting.newAsset.ar)
  await form.see('48')
  await form.gone('Oven')
}

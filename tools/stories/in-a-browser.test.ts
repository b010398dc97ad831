/*
 * Runs the hosted shop in a real browser and forces failures that are hard to cause from outside.
 * The tests replace methods of the page's desktopApi object with ones that reject or return
 * altered data, then check what the user is told and what keeps working. A replacement lives in
 * the page and would be lost on a reload, so none follows it. Each test has its own folder, shop
 * and browser.
 */
import { test } from 'vitest'
import { webFailures } from '#contract/messages/web-failures.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { ADMINISTRATOR, startHostedShop } from '../window/hosted-shop.ts'
import type { Page } from '../window/page.ts'

async function signIn(page: Page, password = ADMINISTRATOR.password): Promise<void> {
  await page.type('textbox', 'اسم المستخدم', ADMINISTRATOR.username)
  await page.type('textbox', 'كلمة المرور', password)
  await page.click('button', 'تسجيل الدخول')
}

test('a browser signs in, loses its session and signs in again', async () => {
  await using shop = await startHostedShop({ folder: temporaryFolder() })
  await using browser = await shop.openBrowser()
  const { page } = browser

  // The form has to stay usable after a refusal, as the right password is typed into it without a
  // reload.
  await signIn(page, 'not the password')
  await page.see('اسم المستخدم أو كلمة المرور غير صحيحة.')
  await signIn(page)
  await page.click('button', 'المستخدمون')
  await page.see('@owner')
  await page.reload()
  await page.click('button', 'المستخدمون')
  await page.see('@owner') // wait for the page's own requests to finish

  await page.evaluate('desktopApi.auth.logout()')
  await page.click('button', 'سجل التدقيق')
  await page.see('استخدم حساب الموظف المحلي')
  // Fails one sign-in only: the replacement puts the real login back before it rejects, so the
  // second attempt goes through. The braces keep `login` out of the page's global scope.
  await page.evaluate(`{
    const { login } = desktopApi.auth
    desktopApi.auth.login = () => {
      desktopApi.auth.login = login
      return Promise.reject(new Error('${webFailures.unreachable.ar}'))
    }
  }`)
  await signIn(page)
  await page.see(webFailures.unreachable.ar)
  await signIn(page)
  await page.see('راجع نشاط تسجيل الدخول')
})

test('a render error in one page leaves the rest of the workspace usable', async () => {
  await using shop = await startHostedShop({ folder: temporaryFolder() })
  await using browser = await shop.openBrowser()
  const { page } = browser
  await signIn(page)

  // One user without any fields makes the list fail while rendering, not while loading. `void`
  // turns the result of the evaluation into undefined instead of the assigned function.
  await page.evaluate('void (desktopApi.users.list = async () => ({ total: 1, items: [{}] }))')
  await page.click('button', 'المستخدمون')
  await page.see('حدث خطأ أثناء عرض هذه الصفحة')
  await page.click('button', 'سجل التدقيق')
  await page.see('راجع نشاط تسجيل الدخول')
  await page.gone('حدث خطأ أثناء عرض هذه الصفحة')
  // The replaced list is still in force, so the page fails again, this time to try the way out
  // that the error display offers.
  await page.click('button', 'المستخدمون')
  await page.click('button', 'العودة للوحة التحكم')
  await page.see('لا يوجد نشاط كاشير اليوم بعد.')
})

test('a failed refresh leaves the figures of the day in place, and a difference to the ledger is told', async () => {
  await using shop = await startHostedShop({ folder: temporaryFolder() })
  await using browser = await shop.openBrowser()
  const { page } = browser
  await signIn(page)
  // The chart shows that the dashboard has loaded. Replacing summary earlier could let the first
  // load use up the altered answer meant for the first refresh.
  await page.find('application', 'اتجاه الطلبات (7 أيام)')

  await page.evaluate(`{
    const { summary } = desktopApi.dashboard
    desktopApi.dashboard.summary = async query => {
      const { today, ...others } = await summary(query)
      desktopApi.dashboard.summary = () => Promise.reject(new Error('Failed to fetch'))
      return { ...others, today: { ...today, netSales: 1234.5, grossProfit: null, profit: null } }
    }
  }`)
  // The first refresh gets real data with net sales of 1234.5 and no profit, hence the note about
  // costs. By then summary has been swapped for one that rejects, so the second refresh fails and
  // 1,234.50 must still be there.
  await page.click('button', 'تحديث')
  await page.see('تحتاج التكلفة إلى مراجعة')
  await page.click('button', 'تحديث')
  await page.see('قاعدة البيانات المحلية غير متاحة.')
  await page.see('1,234.50')
  await page.see('متصل')

  // and the income statement says when the ledger disagrees with it
  await page.evaluate(`{
    const { profit } = desktopApi.reports
    desktopApi.reports.profit = async query => ({ ...(await profit(query)), reconciliationDifference: -12.5 })
  }`)
  // The report itself is real except for its difference of -12.5, which has to be shown with two
  // decimals.
  await page.click('button', 'التقارير')
  await page.choose('combobox', 'نوع التقرير', 'قائمة الدخل')
  await page.see('فرق بين مستندات الفترة ودفتر الأستاذ')
  await page.see('-12.50')
})

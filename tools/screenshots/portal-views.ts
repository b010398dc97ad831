import { tabLabels } from '#renderer/einvoicing/portal-labels.ts'
import { getShellRoute } from '#renderer/shell/routes.ts'
import type { Page } from '../window/page.ts'
import type { View } from './photographer.ts'

const BANNER = { en: 'rejected by ZATCA', ar: 'رفضتها هيئة الزكاة' }

/** The tabs of an onboarded device that has sold into trouble (`sellIntoTrouble`). */
export const PORTAL_VIEWS: readonly View[] = [
  tab('zatca-overview', 'overview'),
  tab('zatca-device', 'device'),
  tab('zatca-renewal', 'onboarding', page => page.type('textbox', 'OTP', '123456')),
  tab('zatca-monitor', 'invoices'),
  tab('zatca-rejected', 'invoices', page => openOnlyUnder(page, 'مرفوضة')),
  tab('zatca-resend', 'invoices', async page => {
    await openOnlyUnder(page, 'بانتظار الإرسال')
    await page.click('button', 'إعادة الإرسال الآن')
    await page.see('تعذّر الوصول للهيئة')
  }),
  tab('zatca-queue', 'queue'),
  tab('zatca-log', 'log'),
]

function tab(name: string, id: keyof typeof tabLabels, show?: (page: Page) => Promise<void>): View {
  return {
    name,
    async open(page, text) {
      await page.press('Escape')
      await page.see(text(BANNER)) // the banner pushes the sidebar down, so a click before it could miss
      await page.click('button', text(getShellRoute('zatca').label))
      await page.click('tab', tabLabels[id])
      await show?.(page)
    },
  }
}

/** Opens the one record under a filter of the monitor. */
async function openOnlyUnder(page: Page, filter: string): Promise<void> {
  await page.click('button', `${filter} (1)`)
  await page.within('row', filter).see(filter)
  await page.evaluate(`[...document.querySelectorAll('tbody tr')]
    .find(row => row.textContent.includes('${filter}')).querySelector('button').click()`)
  await page.find('region', 'تفاصيل الفاتورة')
}

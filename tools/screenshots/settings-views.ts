/*
 * Photographs the sections of the settings screen. Each section id becomes a view that opens the
 * settings route and presses that section's button, and views.ts takes the same list into its own.
 * Run directly, the module first hires and signs in, then writes branch, system and company
 * details through the page's desktop API, so that the forms are photographed with these values in
 * them.
 */
import { settings } from '#renderer/settings/section-labels.ts'
import { settingsFields } from '#renderer/settings/settings-labels.ts'
import { employ, signIn } from '../window/small-shop.ts'
import { route } from './common-views.ts'
import { photographAlone } from './photograph-alone.ts'
import { photograph, type View } from './photographer.ts'

const SECTIONS = [
  'appearance',
  'account',
  'company',
  'branch',
  'regional',
  'invoice',
  'barcode',
  'printing',
  'mobilePairing',
  'access',
  'backup',
  'about',
] as const

/**
 * The id serves twice, as the end of the view's name and as the key of the button's label, so an
 * entry in SECTIONS needs a label under the same key.
 */
export const settingsSection = (id: (typeof SECTIONS)[number]): View => ({
  name: `settings-${id}`,
  async open(page, text) {
    await route('settings').open(page, text)
    await page.within('group', text(settingsFields.settingsTitle)).click('button', text(settings[id]))
  },
})
export const SETTINGS_VIEWS: readonly View[] = SECTIONS.map(settingsSection)

/** Serialized and run in the page, so it must not use outer variables. */
async function introduceShop(): Promise<void> {
  if (!desktopApi) throw new Error('The page has no desktop API')
  const { printing, settings } = desktopApi
  const contacts = {
    address: 'طريق الملك فهد، العليا، الرياض',
    phone: '+966 11 465 2200',
    email: 'shop@alwadi.example',
  }
  await settings.updateBranch({ name: 'فرع العليا', code: 'RUH-01', ...contacts })
  await settings.updateSystem({
    currencyCode: 'SAR',
    currencySymbol: 'ر.س',
    defaultTaxRate: 15,
    barcodePrefix: '21',
  })
  await printing.updateCompany({
    name: 'بقالة الوادي',
    legalName: 'Al Wadi Trading Est.',
    ...contacts,
    vatNumber: '310122393500003',
    crNumber: '1010101010',
    postalCode: '12214',
    footerText: 'شكراً لزيارتكم',
  })
}

// The settings alone: `node tools/screenshots/settings-views.ts branch`
if (import.meta.main)
  await photographAlone('retail', async page => {
    await employ(page)
    await signIn(page)
    // The template turns the function into its source text, and the brackets make that text an
    // expression that can be called at once.
    await page.evaluate(`(${introduceShop})()`)
    await photograph(page, SETTINGS_VIEWS)
  })

/*
 * Goes through the settings as an owner, an administrator and a browser user would, and checks
 * what was saved on the screen, through desktopApi or in the data folder. Each test has its own
 * folder and application, and its later steps rely on what earlier ones saved. The short helpers
 * at the end carry most steps: one opens a section, one fills a field by its label, and one clicks
 * a button and waits for the message that should follow. Direct calls to desktopApi stand for
 * changes made elsewhere, or read back what is stored.
 */
import { existsSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { accessMessages } from '#contract/messages/access-messages.ts'
import { authErrors } from '#contract/messages/auth-errors.ts'
import { formMessages } from '#contract/messages/form-messages.ts'
import { printingMessages } from '#contract/messages/printing-messages.ts'
import { webFailures } from '#contract/messages/web-failures.ts'
import { installTestSecretTool } from '#host/test-secret-tool.ts'
import { PAIRING_FILE } from '#main/remote/phone/pairing-file.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { auth } from '#renderer/access/auth-labels.ts'
import { printing } from '#renderer/documents/printing-labels.ts'
import { register } from '#renderer/sales/register/register-labels.ts'
import { lostConnections, secretKey } from '#renderer/settings/secret-key-labels.ts'
import { settings } from '#renderer/settings/section-labels.ts'
import { settingsFields } from '#renderer/settings/settings-labels.ts'
import { bannerActions } from '#renderer/shell/banner-texts.ts'
import { getShellRoute } from '#renderer/shell/routes.ts'
import { common } from '#renderer/ui/common-labels.ts'
import type { Label } from '#renderer/ui/language.ts'
import { startApplication } from '../window/application.ts'
import { giveUpOnce } from '../window/give-up-once.ts'
import { ADMINISTRATOR, startHostedShop } from '../window/hosted-shop.ts'
import type { Page } from '../window/page.ts'
import { employ, OWNER, signIn } from '../window/small-shop.ts'

const NEW_PASSWORD = 'a longer sesame'

test('an owner sets up the shop and their own password, and finds both after a restart of the page', async () => {
  await using application = await startApplication({ folder: temporaryFolder(), track: 'retail' })
  const { page } = application
  await employ(page)
  await signIn(page)

  // The banner must open the company's section with the caret already in the VAT field, since the
  // digits are typed without a click.
  await page.click('button', bannerActions['enter-vat-number'].ar)
  await page.within('main', settings.companyProfile.ar).see(settings.saveCompany.ar)
  await page.typeByHand(...'31012') // into the field that it leads to
  await page.see(formMessages.vatNumber.ar)
  await fill(page, settings.displayName, 'بقالة الوادي')
  // The other fields are fine, but one wrong number holds back the whole form, and the alert says
  // why.
  await page.click('button', settings.saveCompany.ar)
  await page.within('alert', formMessages.vatNumber.ar).see(formMessages.vatNumber.ar)
  await fill(page, settings.vatNumber, '310122393500003')
  await fill(page, settings.receiptFooter, 'أهلاً بكم')
  // The caret is still in the receipt footer. The footer is read back at the end of the test and
  // must hold the greeting without these digits.
  await page.press(...'6281000000010', 'Enter') // a scan, which must not be printed on every receipt
  await press(page, settings.saveCompany, settings.companyProfileSaved)

  await page.click('button', getShellRoute('register').label.ar)
  await page.find('textbox', register.barcodeSku.ar)
  expect(await page.evaluate('desktopApi.printing.lacksVatNumber()')).toBe(false) // after the page's own request
  await page.gone(bannerActions['enter-vat-number'].ar)

  await openSection(page, settings.company)
  // Emptying the number is allowed, and brings the banner back on the register.
  await fill(page, settings.vatNumber, '')
  await press(page, settings.saveCompany, settings.companyProfileSaved)
  await page.click('button', getShellRoute('register').label.ar)
  await page.find('button', bannerActions['enter-vat-number'].ar)
  await page.click('button', printing.printing.ar)
  const printers = page.within('dialog', printing.printerSettingsTitle.ar)
  // The checkbox is found by its full name, which is the label followed by its hint.
  const autoPrint = `${printing.autoPrint.ar} ${printing.autoPrintHint.ar}`
  await printers.type('textbox', printing.vatTaxId.ar, '12')
  // Ticked here and unticked before the second attempt, so automatic printing must end up off.
  await printers.click('checkbox', autoPrint)
  await printers.click('button', printing.saveSettings.ar)
  await printers.see(printingMessages.taxIdWrong.ar)
  await printers.type('textbox', printing.vatTaxId.ar, '310122393500003')
  await printers.type('textbox', common.phone.ar, '0112345678')
  // Too many copies keep the dialog open, but the banner goes all the same: the tax number is
  // taken even though the copies are refused.
  await printers.type('textbox', printing.copies.ar, '9')
  await printers.click('checkbox', autoPrint)
  await printers.click('button', printing.saveSettings.ar)
  await printers.see(formMessages.copies.ar)
  await page.gone(bannerActions['enter-vat-number'].ar) // at once, with the register still open
  // Empties the phone number given a moment ago; it has to be stored as null and not as an empty
  // text.
  await printers.type('textbox', common.phone.ar, '')
  await printers.type('textbox', printing.copies.ar, '1')
  await printers.click('button', printing.saveSettings.ar)
  await page.gone(printing.printerSettingsTitle.ar)
  expect(await page.evaluate('desktopApi.printing.getConfig()')).toMatchObject({
    company: { phone: null, taxId: '310122393500003' },
    settings: { autoPrintOnComplete: false },
  })

  await openSection(page, settings.branch)
  await fill(page, settings.branchName, 'فرع العليا')
  // Typed small and shown in capitals in the banner, as is the invoice prefix further down.
  await fill(page, settings.branchCode, 'ruh-1')
  await page.click('radio', settings.retailLayout.ar)
  await press(page, settings.saveBranch, settings.branchSettingsSaved)
  await page.within('banner', 'KOLVENPOS').see('RUH-1')

  await choose(page, settings.regional)
  // Arabic digits for 101, more than a tax rate can be; the next attempt, 10, is read back as a
  // number at the end.
  await fill(page, settings.defaultTaxRate, '١٠١')
  await press(page, settings.saveRegionalSettings, formMessages.taxRate)
  await fill(page, settings.defaultTaxRate, '١٠')
  await press(page, settings.saveRegionalSettings, settings.regionalSettingsSaved)

  await choose(page, settings.invoice)
  await fill(page, settings.salesPrefix, 'oly')
  await press(page, settings.saveInvoiceSettings, settings.invoiceSettingsSaved)
  await page.see('OLY') // loaded anew

  await choose(page, settings.printing)
  await fill(page, settings.copies, '2')
  // It was left off by the dialog above, so this click turns it on, and the last check expects
  // true.
  await page.click('checkbox', settings.autoPrintOnSale.ar)
  await press(page, settings.savePrinting, settings.printSettingsSaved)

  await choose(page, settings.account)
  await fill(page, settings.currentPassword, 'not my password')
  await fill(page, settings.newPassword, NEW_PASSWORD)
  await fill(page, settings.confirmPassword, NEW_PASSWORD)
  await press(page, settings.updatePassword, accessMessages.wrongPassword)
  await fill(page, settings.currentPassword, OWNER.password)
  // A changed password ends the session, so the owner is back at the sign-in and has to use the
  // new one.
  await page.click('button', settings.updatePassword.ar)
  await page.see(auth.signInDescription.ar)

  await page.reload()
  await page.type('textbox', auth.username.ar, OWNER.username)
  await page.type('textbox', auth.password.ar, NEW_PASSWORD)
  await page.click('button', auth.signIn.ar)
  await openSection(page, settings.company)
  await page.see('بقالة الوادي')
  await page.see('310122393500003')
  await choose(page, settings.branch)
  await page.see('فرع العليا')
  // The chosen layout shows only in the state of its radio button, so the label around the checked
  // input is read.
  expect(await page.evaluate(`document.querySelector('input:checked').parentElement.innerText`)).toBe(
    settings.retailLayout.ar,
  )
  expect(
    await page.evaluate(`Promise.all([desktopApi.settings.get(), desktopApi.printing.getConfig()])`),
  ).toMatchObject([
    { system: { defaultTaxRate: 10 }, invoice: { salePrefix: 'OLY' } },
    { company: { footerText: 'أهلاً بكم' }, settings: { copies: 2, autoPrintOnComplete: true } },
  ])
})

test('an administrator makes a new key for the stored secrets once the old one is lost', async () => {
  const folder = temporaryFolder()
  // The folder has to look like this before the application starts on it: a mark of a key, a
  // failed start, and a pairing file that the loss of the key affects.
  writeFileSync(join(folder, 'secure-storage.key'), 'the mark of a key that the keyring no longer holds')
  writeFileSync(join(folder, 'secure-storage.failed'), '') // an earlier start has failed at it too
  writeFileSync(join(folder, PAIRING_FILE), Buffer.alloc(100, 0xff))
  // A keyring of the test's own, inside the temporary folder, handed over through the environment
  // so that the machine's keyring isn't touched.
  const { environment } = installTestSecretTool(join(folder, 'keyring'))
  await using application = await startApplication({ folder, track: 'retail', environment })
  const { page } = application
  await employ(page)
  await signIn(page)
  await page.click('button', getShellRoute('settings').label.ar)
  await page.click('button', secretKey.renew.ar)
  // Before anything is renewed the dialog names what will be lost, here the paired phones.
  await page.see(lostConnections.phones.ar)
  await page.within('dialog', secretKey.renew.ar).click('button', secretKey.renew.ar)
  await page.gone(secretKey.title.ar)
  // The new key gets a file name of its own beside the old mark.
  expect(existsSync(join(folder, 'secure-storage-2.key'))).toBe(true)
})

test('a browser saves settings, but none before they have been loaded', async () => {
  await using shop = await startHostedShop({ folder: temporaryFolder() })
  await using browser = await shop.openBrowser()
  const { page } = browser
  await page.type('textbox', auth.username.ar, ADMINISTRATOR.username)
  await page.type('textbox', auth.password.ar, ADMINISTRATOR.password)
  await page.click('button', auth.signIn.ar)
  await page.see(getShellRoute('settings').label.ar)

  // Fails the next loading of the settings, once: the replacement puts the real function back
  // before it rejects, so the retry gets through.
  await page.evaluate(`{
    const { get } = desktopApi.settings
    desktopApi.settings.get = () => {
      desktopApi.settings.get = get
      return Promise.reject(new Error('Failed to fetch'))
    }
  }`)
  await openSection(page, settings.regional)
  await page.see(authErrors.DATABASE_UNAVAILABLE.ar)
  // Without loaded values there is no form to save, or its empty fields could overwrite what is
  // stored.
  await page.gone(settings.saveRegionalSettings.ar)
  await page.click('button', common.retry.ar)
  await fill(page, settings.defaultTaxRate, '5')
  await press(page, settings.saveRegionalSettings, settings.regionalSettingsSaved)
  await page.gone(authErrors.DATABASE_UNAVAILABLE.ar)

  await choose(page, settings.printing)
  await fill(page, settings.copies, '3')
  await press(page, settings.savePrinting, settings.printSettingsSaved)
  await choose(page, settings.branch)
  await fill(page, settings.branchCode, 'RUH-1') // not sent with the next save
  await choose(page, settings.printing)
  // Lets one save go without an answer. The page must say that it doesn't know yet, rather than
  // report success or failure.
  await giveUpOnce(page, 'printing', 'updateSettings')
  await fill(page, settings.copies, '5')
  await press(page, settings.savePrinting, webFailures.unansweredYet)
  await choose(page, settings.branch)
  await fill(page, settings.branchCode, 'MAIN')
  // Somebody else's change, made while the form holds MAIN. Saving the printing section and then
  // the branch must leave RUH-2 standing, and neither send MAIN nor the RUH-1 typed before.
  await page.evaluate(`desktopApi.settings.updateBranch({ name: 'العليا', code: 'RUH-2' })`)
  await choose(page, settings.printing)
  await fill(page, settings.copies, '3')
  await press(page, settings.savePrinting, settings.printSettingsSaved)
  await choose(page, settings.branch)
  await press(page, settings.saveBranch, settings.branchSettingsSaved)
  expect(await page.evaluate('desktopApi.settings.getBranch()')).toMatchObject({ code: 'RUH-2' })

  // what somebody else has entered since comes into the form, and stays
  await choose(page, settings.company)
  await fill(page, settings.vatNumber, '12')
  await page.click('button', settings.saveCompany.ar)
  await page.within('alert', formMessages.vatNumber.ar).see(formMessages.vatNumber.ar)
  // Empty again, as it was loaded, so it is no change of this user's. Saving the phone number must
  // therefore keep the name and VAT number that somebody else enters in the next step.
  await fill(page, settings.vatNumber, '')
  await page.evaluate(`desktopApi.printing.updateCompany({ name: 'الوادي', vatNumber: '310122393500003' })`)
  await fill(page, common.phone, '0112345678')
  await press(page, settings.saveCompany, settings.companyProfileSaved)
  await page.see('310122393500003')
  expect(await page.evaluate('desktopApi.printing.getConfig().then(({ company }) => company)')).toMatchObject(
    {
      name: 'الوادي',
      vatNumber: '310122393500003',
      phone: '0112345678',
    },
  )
  await page.reload()
  await openSection(page, settings.printing)
  // The 3 saved last has to win over the 5 whose save went unanswered.
  await page.within('main', settings.copies.ar).see('3')
  await choose(page, settings.about)
  await page.see('Cloud workspace')
})

/**
 * Works from any screen that shows the shell's navigation; choose alone needs the settings to be
 * open already.
 */
async function openSection(page: Page, section: Label): Promise<void> {
  await page.click('button', getShellRoute('settings').label.ar)
  await choose(page, section)
}

const choose = (page: Page, section: Label) =>
  page.within('group', settingsFields.settingsTitle.ar).click('button', section.ar)

const fill = (page: Page, field: Label, text: string) => page.type('textbox', field.ar, text)

/**
 * Waiting for the outcome keeps the next step from overtaking the save. The outcome may just as
 * well be a refusal.
 */
async function press(page: Page, button: Label, outcome: Label): Promise<void> {
  await page.click('button', button.ar)
  await page.see(outcome.ar)
}

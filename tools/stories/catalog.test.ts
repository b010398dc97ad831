/*
 * Fills an empty catalog by form and by CSV file, finds products by barcode and by name, exports
 * the list and disables a product. The whole story runs once in Arabic and once in English, at the
 * same time, each run with its own folder and application. Files to upload are written to that
 * folder, which is also the application's home, so that exports land where the test can list them.
 * The import needs the mug to exist already only for the search, which must hide it.
 */
import { mkdirSync, readdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'vitest'
import { fileMessages } from '#contract/messages/file-messages.ts'
import { labelOf } from '#contract/messages/message.ts'
import { importMessages } from '#contract/messages/product-import-messages.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { formTexts } from '#renderer/catalog/product-form-texts.ts'
import { products } from '#renderer/catalog/product-labels.ts'
import { getShellRoute } from '#renderer/shell/routes.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { type Direction, fill, type Label, shellLabel } from '#renderer/ui/language.ts'
import { startApplication } from '../window/application.ts'
import { employ, signIn } from '../window/small-shop.ts'
import { dialogBroken } from '../window/system-dialogs.ts'

/** One red pixel. */
const PNG = 'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mP8z8DwHwAFBQIAX8jx0gAAAABJRU5ErkJggg=='
/**
 * The first two rows are complete. The third has a unit that the shop doesn't know and neither
 * barcode nor stock, so it tests an error and, once corrected, the optional fields.
 */
const CSV = `sku,name,unit,purchasePrice,sellingPrice,barcode,initialStock
TEA-1,شاي أخضر,pc,4,10,6281000000011,12
TEA-1-XL,Green tea XL,pc,9,20,6281000000028,3
SUGAR,Sugar,sack,9,20,,`

/** On another page: the list still shows the old price. */
const RAISE_PRICE = `desktopApi.products
  .list({ search: 'MUG-1' })
  .then(({ items: [{ id, sku, name, unit }] }) =>
    desktopApi.products.update({ productId: id, sku, name, unitId: unit.id, sellingPrice: 130 }))`

// The expect used inside comes from the test's own context, which lets Vitest assign assertions to
// the right one of two tests running at once.
test.concurrent.for<Direction>(['rtl', 'ltr'])(
  'a shop fills its catalog by hand and by spreadsheet (%s)',
  async (direction, { expect }) => {
    // Picks the text for the run's direction; the words that users enter, such as product names,
    // stay the same in both.
    const t = (label: Label) => shellLabel(label, direction)
    const folder = temporaryFolder()
    // Writes a file into the run's folder and returns its path, ready for an upload field. Writing
    // the same name again replaces the earlier content.
    const file = (name: string, content: string, encoding: BufferEncoding) => {
      writeFileSync(join(folder, name), content, encoding)
      return join(folder, name)
    }
    await using application = await startApplication({
      folder,
      track: 'retail',
      environment: { HOME: folder },
    })
    const { page } = application
    await employ(page)
    await page.reload()
    // The window starts in Arabic, so just the English run has to switch.
    if (direction === 'ltr') await page.click('button', 'English')
    await signIn(page)
    await page.click('button', t(getShellRoute('products').label))
    await page.see(t(products.noProductsFound))

    await page.click('button', t(products.createProduct))
    const form = page.within('dialog', t(products.createProduct))
    await form.type('textbox', formTexts.name, 'كوب')
    await form.type('textbox', t({ en: 'Price before VAT', ar: 'السعر قبل الضريبة' }), '100')
    // The form adds 15% of VAT to the 100 typed.
    await form.see('115.00')
    await form.click('textbox', formTexts.sku)
    await page.press(...'MUG-1', 'Enter') // as a scanner does, which must not save the form
    // The form is still open after the scanned Enter, and the image can be added to it.
    await form.upload(t({ en: 'Choose image', ar: 'اختر صورة' }), file('mug.png', PNG, 'base64'))
    await form.see(t({ en: 'Replace', ar: 'استبدال' }))
    await form.click('button', t(products.createProduct))
    const mug = page.within('row', 'MUG-1')
    await mug.see('115.00')
    await mug.see(t(products.hasImageBadge))

    // Changes the price behind the list's back. The edit below touches just the names, and the
    // 130.00 seen after it shows that saving didn't write the old 115.00 back.
    await page.evaluate(RAISE_PRICE)
    await mug.click('button', `${t(products.editProductAria)} كوب`)
    const edited = page.within('dialog', t(products.editProduct))
    await edited.type('textbox', formTexts.name, 'Cup')
    await edited.type('textbox', t(common.nameAr), 'فنجان')
    await edited.click('button', t(products.saveProduct))
    await mug.see('Cup')
    await mug.see('130.00')
    // The button now carries the new name. Opening the form again shows that the Arabic name,
    // which the row isn't checked for, was stored too.
    await mug.click('button', `${t(products.editProductAria)} Cup`)
    await edited.see('فنجان')
    await page.press('Escape')

    await page.click('button', t(products.importCsv))
    const wizard = page.within('dialog', t(products.importWizardTitle))
    await wizard.upload(t(products.selectImportFile), file('tea.csv', CSV, 'utf8'))
    await wizard.click('button', t(products.previewImport))
    await wizard.see(t(labelOf(importMessages.unitUnknown, 'sack')))
    // The preview with the unknown unit is abandoned, and the wizard starts afresh with the
    // corrected file.
    await page.press('Escape')
    await page.click('button', t(products.importCsv))
    await wizard.upload(t(products.selectImportFile), file('tea.csv', CSV.replace('sack', 'kg'), 'utf8'))
    await wizard.click('button', t(products.previewImport))
    await wizard.see(`${t(products.validRows)}: 3`)
    await wizard.click('combobox', t(products.duplicateSkuMode))
    await wizard.within('combobox', t(products.duplicateSkuMode)).click('option', t(products.modeUpdate))
    await wizard.click('checkbox', `${t(products.replaceStock)} ${t(products.stockKept)}`)
    // None of the three SKUs exists yet, so replacing stock concerns 0 products, and the import
    // creates all 3 even in update mode.
    await wizard.see(fill(t(products.stockReplaced), { count: 0 }))
    await wizard.click('button', t(products.confirmImport))
    await wizard.see(`${t(products.created)}: 3`)
    await page.press('Escape')

    await page.click('searchbox', t(products.barcodeLookupAria))
    await page.press(...'6281000000028', 'Enter')
    await page.see('TEA-1-XL · Green tea XL')
    // Scanned without clicking the field again, so the second code must replace the first and not
    // be added to it. TEA-1 is also the start of TEA-1-XL, and the lookup has to tell them apart.
    await page.press(...'6281000000011', 'Enter')
    await page.see('TEA-1 · شاي أخضر')
    await page.type('searchbox', t(products.searchProductsAria), 'شاي')
    await page.gone('MUG-1')
    // The file's selling price is before VAT: 10 and 15% make 11.50.
    await page.within('row', 'TEA-1').see('11.50')

    // Starts an export and hands back the system's save dialog, which the test then answers in a
    // different way each time.
    const exportProducts = async () => {
      await page.click('button', t(products.exportProducts))
      return application.nextDialog()
    }
    const exports = join(folder, 'Documents')
    mkdirSync(exports)
    const forbidden = await exportProducts()
    // No file can be created under /sys. The message's detail varies, so just the text behind its
    // placeholder is compared.
    forbidden.accept('/sys/products.xlsx')
    await page.see(t(fileMessages.fileNotWritable).split('{detail}')[1] as string)
    const broken = await exportProducts()
    broken.fail()
    await page.see(t(dialogBroken))
    const cancelled = await exportProducts()
    cancelled.cancel()
    const accepted = await exportProducts()
    // Accepted without a path, so the application's own proposal is used: a dated name in the
    // Documents folder.
    accepted.accept()
    // Polled because the file is written after the dialog closes. The list must hold this one
    // file, so the failed and the cancelled export have left nothing behind.
    await expect
      .poll(() => readdirSync(exports))
      .toEqual([expect.stringMatching(/^products-export-[\d-]{10}\.xlsx$/)])

    await page.click('button', `${t(common.disable)} شاي أخضر`)
    // The first click just asks; the product is disabled by confirming in the dialog, and its row
    // stays in the list.
    await page.within('dialog', t(products.disableProduct)).click('button', t(products.disableProduct))
    await page.within('row', 'TEA-1').see(t(common.disabled))
  },
)

import { join } from 'node:path'
import { products } from '#renderer/catalog/product-labels.ts'
import { shellUi } from '#renderer/shell/labels.ts'
import { getShellRoute, type RouteId } from '#renderer/shell/routes.ts'
import type { Label } from '#renderer/ui/language.ts'
import type { Page } from '../window/page.ts'

export interface View {
  readonly name: string
  /** Leads from any page of the workspace to the view; `text` gives a label in the language of the screens. */
  readonly open: (page: Page, text: (label: Label) => string) => Promise<void>
}

const IMPORT_FILE = join(import.meta.dirname, 'sample-import.csv')
const productImport = dialog('product-import', 'products', products.importCsv)

/** What is photographed of the workspace, signed in as the administrator of a small shop. */
export const VIEWS: readonly View[] = [
  route('dashboard'),
  route('products'),
  dialog('product-form', 'products', products.createProduct),
  dialog('catalog-references', 'products', products.catalogReferences),
  productImport,
  {
    name: 'product-import-preview',
    async open(page, text) {
      await productImport.open(page, text)
      await page.upload(text(products.selectImportFile), IMPORT_FILE)
      await page.click('button', text(products.previewImport))
      await page.find('button', text(products.confirmImport))
    },
  },
  route('users'),
  route('audit'),
]

function route(id: RouteId): View {
  return {
    name: id,
    async open(page, text) {
      await page.press('Escape') // the dialog of the view before
      await page.within('navigation', text(shellUi.modules)).click('button', text(getShellRoute(id).label))
    },
  }
}

/** What a button on the page of a route opens. */
function dialog(name: string, id: RouteId, button: Label): View {
  return {
    name,
    async open(page, text) {
      await route(id).open(page, text)
      await page.click('button', text(button))
    },
  }
}

import { join } from 'node:path'
import { products } from '#renderer/catalog/product-labels.ts'
import { shellUi } from '#renderer/shell/labels.ts'
import { getShellRoute, type RouteId } from '#renderer/shell/routes.ts'
import type { Label } from '#renderer/ui/language.ts'
import type { Page } from '../window/page.ts'

export interface View {
  readonly name: string
  /** Navigates to the view from any workspace page; `text` translates a label to the current language. */
  readonly open: (page: Page, text: (label: Label) => string) => Promise<void>
}

const IMPORT_FILE = join(import.meta.dirname, 'sample-import.csv')
const productImport = dialog('product-import', 'products', products.importCsv)

/** The workspace views to capture, signed in as the administrator of a small shop. */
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
      await page.press('Escape') // close the previous view's dialog
      await page.within('navigation', text(shellUi.modules)).click('button', text(getShellRoute(id).label))
    },
  }
}

/** The dialog that a button opens on a route's page. */
function dialog(name: string, id: RouteId, button: Label): View {
  return {
    name,
    async open(page, text) {
      await route(id).open(page, text)
      await page.click('button', text(button))
    },
  }
}

/*
 * Makes the views that the other lists are built from. Each wraps the `open` of a simpler one and
 * adds a step, down to `route`, which clears the screen and uses the navigation. Labels become
 * words only when a view opens, through the `text` it is given.
 */
import { invoices } from '#renderer/sales/invoices/invoice-labels.ts'
import { shellUi } from '#renderer/shell/labels.ts'
import { getShellRoute, type RouteId } from '#renderer/shell/routes.ts'
import type { Label } from '#renderer/ui/language.ts'
import type { View } from './photographer.ts'

export function route(id: RouteId): View {
  return {
    name: id,
    async open(page, text) {
      await page.press('Escape', 'Escape') // close the previous view's dialogs
      await page.within('navigation', text(shellUi.modules)).click('button', text(getShellRoute(id).label))
    },
  }
}

/** The dialog that a button opens on a route's page. */
export function dialog(name: string, id: RouteId, button: Label): View {
  return further(name, route(id), button)
}

/** What a button shows in another view. */
export function further(name: string, view: View, button: Label): View {
  return {
    name,
    // Only the inner view's steps are used; its name plays no part.
    async open(page, text) {
      await view.open(page, text)
      await page.click('button', text(button))
    },
  }
}

export function invoiceDesign(name: string, sheetTitle: Label): View {
  return {
    name,
    // The sheet lies in a frame of its own, so the view waits until its content is there, not just
    // the dialog.
    async open(page, text) {
      await dialog(name, 'invoices', invoices.design).open(page, text)
      await page.frame(text(sheetTitle)).see('DEMO')
    },
  }
}

import { getShellRoute, type RouteId } from '#renderer/shell/routes.ts'
import { eventually, NotYet } from '../window/eventually.ts'
import type { Page } from '../window/page.ts'

/** Opens a page of the application by its entry in the sidebar. */
export const openRoute = (page: Page, routeId: RouteId): Promise<void> =>
  pressButton(page, 'nav', getShellRoute(routeId).label.ar)

/**
 * Clicks a button as soon as it is there. Not by role and name: that would turn on the accessibility tree, which a till
 * doesn't keep. The page itself doesn't wait, because its browser may drop a promise that does.
 */
export async function pressButton(page: Page, place: 'main' | 'nav', label: string): Promise<void> {
  await eventually(async () => {
    const isPressed = await page.evaluate<boolean>(`(${press})('${place}', '${label}')`)
    if (!isPressed) throw new NotYet(`There is no button "${label}"`)
  })
}

/** Serialized and run in the page, so it must not use outer variables. */
function press(place: string, label: string): boolean {
  const buttons = [...document.querySelectorAll<HTMLElement>(`${place} button`)]
  const button = buttons.find(({ textContent }) => textContent === label)
  button?.click()
  return button !== undefined
}

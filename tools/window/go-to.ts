import { shellUi } from '#renderer/shell/labels.ts'
import { getShellRoute, type RouteId } from '#renderer/shell/routes.ts'
import type { Page } from './page.ts'

/** Opens a page of the Arabic application from its menu. */
export const goTo = (page: Page, id: RouteId): Promise<void> =>
  page.within('navigation', shellUi.modules.ar).click('button', getShellRoute(id).label.ar)

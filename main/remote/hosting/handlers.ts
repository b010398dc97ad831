/*
 * Answers whether the shop is hosted or about to move, and lets a manager plan the move. Planning
 * only prepares it; findWorkspace carries it out at a later start.
 */
import type { AuthenticatedUser } from '#contract/access.ts'
import { AuthDomainError } from '#contract/domain-error.ts'
import { hostingMessages } from '#contract/messages/hosting-messages.ts'
import type { CloudWorkspaceInfo } from '#contract/remote.ts'
import { type Handler, handler } from '#main/runtime/index.ts'
import { hasPendingCloudMigration, type MovingHost } from './move-file.ts'
import { type MovableShop, planMove } from './plan-move.ts'
import { savedCloudUrl } from './workspace-file.ts'

/** For the desktop only: a hosted shop has nowhere to move to. */
export const hostingHandlers = (shop: MovableShop): readonly Handler[] => [
  handler('cloud-workspace:info', 'settings.read', () => workspaceInfo(shop.host)),
  // not "settings.manage": whoever lacks it is told whom to ask
  handler('cloud-workspace:migrate', 'any user', (_, user) => {
    // Has to come first, as planMove isn't given the user and can't check.
    requireManager(user)
    return planMove(shop)
  }),
]

function workspaceInfo(host: MovingHost): CloudWorkspaceInfo {
  const pending = hasPendingCloudMigration(host)
  // While a move is pending no address is reported, even if one is saved; a missing one becomes
  // null.
  return { pending, url: (!pending && savedCloudUrl(host.folders.userData)) || null }
}

function requireManager({ permissions }: AuthenticatedUser): void {
  if (!permissions.includes('settings.manage'))
    throw new AuthDomainError('AUTH_FORBIDDEN', hostingMessages.managerNeeded)
}

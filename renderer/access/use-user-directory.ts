/*
 * Holds the filter and page of the user list and loads the users, roles and permissions as one
 * request. A new filter, page, direction or right makes it load again. Updates go through
 * `change`, which reloads too, so the screen doesn't have to patch its lists.
 */
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { AuthenticatedUser, UserListQuery } from '#contract/access.ts'
import type { PermissionKey } from '#contract/permissions.ts'
import { useDirection } from '#renderer/ui/language.ts'
import { useAction } from '#renderer/ui/use-action.ts'
import { TYPING_PAUSE_MS, useRequest } from '#renderer/ui/use-request.ts'
import { usePermissions } from './use-permissions.ts'

export type UserDirectory = ReturnType<typeof useUserDirectory>
type UserFilter = Pick<UserListQuery, 'search' | 'status'>

/** Loads the users, roles and permissions that the actor may read; `change` sends an update. */
export function useUserDirectory(actor: AuthenticatedUser) {
  const direction = useDirection()
  const [filter, setFilter] = useState<UserFilter>({ search: '', status: 'all' })
  const [page, setPage] = useState(1)
  const toggling = useAction()
  const { may, demand } = usePermissions(actor)
  const canRoles = may('roles.read')
  const canReadPermissions = may('permissions.read')

  const request = useRequest(
    async () => {
      toggling.clearError()
      // One rejection fails the whole load, so lists the actor may not read become empty ones
      // instead of being requested.
      const [list, roles, permissions] = await Promise.all([
        ipcClient.users.list({ ...filter, page, pageSize: 25 }),
        canRoles ? ipcClient.roles.list() : [],
        canReadPermissions ? ipcClient.permissions.list() : [],
      ])
      return { list, roles, permissions }
    },
    [filter.search, filter.status, page, direction, canRoles, canReadPermissions],
    TYPING_PAUSE_MS,
  )

  /** Checks the permission, sends the request, and resolves once the lists have reloaded. */
  const change = async (permission: PermissionKey, send: () => Promise<unknown>) => {
    // Throws before anything is sent; as `change` is async, the caller sees a rejected promise, as
    // with a failed request.
    demand(permission)
    await send()
    await request.reload()
  }
  const narrow = (part: Partial<UserFilter>) => {
    setFilter({ ...filter, ...part })
    // On page 4, a search with 10 hits would otherwise ask for a page that doesn't exist.
    setPage(1)
  }
  return { request, filter, narrow, page, setPage, may, demand, change, toggling }
}

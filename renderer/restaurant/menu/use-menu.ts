import { ipcClient } from '#bridge/ipc-client.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import { usePermissions } from '#renderer/access/use-permissions.ts'
import { useRequest } from '#renderer/ui/use-request.ts'

/** What the menu page has loaded; it outlives a change of tab. */
export function useMenu(actor: AuthenticatedUser) {
  const { may } = usePermissions(actor)
  const categories = useRequest(() => ipcClient.categories.list({ status: 'active' }), [])
  const units = useRequest(() => ipcClient.units.list({ status: 'all' }), [])
  const reload = async () => {
    await Promise.all([categories.reload(), units.reload()])
  }
  return { may, categories: categories.value ?? [], units: units.value ?? [], reload }
}

/*
 * Loads the option groups when the tab opens and gives the same list to both cards, so a group
 * saved in one can be ticked in the other. A saved group reloads the list and then notifies the
 * page, while saved links leave the list as it is and only notify.
 */
import { ipcClient } from '#bridge/ipc-client.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { useT } from '#renderer/ui/language.ts'
import { Loaded } from '#renderer/ui/loaded.tsx'
import { useRequest } from '#renderer/ui/use-request.ts'
import { GroupsCard } from './groups-card.tsx'
import { LinksCard } from './links-card.tsx'
import { menuOptions } from './option-labels.ts'

interface MenuOptionsPanelProps {
  readonly actor: AuthenticatedUser
  /** Called after every accepted save. */
  readonly onChanged: () => void
}

/** The menu's option groups, such as sizes and extras, and which items offer them. */
export function MenuOptionsPanel({ actor, onChanged }: MenuOptionsPanelProps) {
  const t = useT()
  const request = useRequest(() => ipcClient.modifiers.listGroups(), [])
  // Without this permission both cards still show, but the group editor and the save buttons are
  // left out and the link checkboxes are disabled.
  const mayManage = actor.permissions.includes('products.update')

  async function groupSaved() {
    // `GroupsCard` awaits this, so its list is fresh before it opens the saved group. The page's
    // own reload is started afterwards and not waited for.
    await request.reload()
    onChanged()
  }

  return (
    <>
      {request.error && <Alert>{t(menuOptions.loadFailed)}</Alert>}
      <Loaded request={request} label={t(common.loading)} className="thumb-sized @container">
        {groups => (
          <div className="grid items-start gap-4 @3xl:grid-cols-[4fr_3fr]">
            <GroupsCard groups={groups} mayManage={mayManage} onSaved={groupSaved} />
            <LinksCard groups={groups} mayManage={mayManage} onSaved={onChanged} />
          </div>
        )}
      </Loaded>
    </>
  )
}

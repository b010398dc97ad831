/*
 * Lists the option groups as buttons and, for users who may manage them, edits one in a form
 * below. The form works on a single `draft`, which starts as `NEW_GROUP` and is replaced when a
 * group is picked, on an edit and after a save. Saving an existing group reads the stored groups
 * again and lays the user's changes over the latest state. It then sends the result, waits for the
 * parent's reload and opens the group as it was saved.
 */
import { Plus } from 'lucide-react'
import { type SubmitEvent, useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { resolveProductDisplayName } from '#common/product-display-name.ts'
import type { ModifierGroupSummary } from '#contract/modifiers.ts'
import { ActiveBadge } from '#renderer/ui/active-badge.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { useDirection, useT } from '#renderer/ui/language.ts'
import { Card } from '#renderer/ui/page.tsx'
import { useAction } from '#renderer/ui/use-action.ts'
import { useSent } from '#renderer/ui/use-sent.ts'
import { draftOf, draftOver, type GroupDraft, groupRequest, NEW_GROUP, shownName } from './group-draft.ts'
import { GroupFields } from './group-fields.tsx'
import { menuOptions } from './option-labels.ts'
import { PickButton } from './pick-button.tsx'
import { SaveLine } from './save-line.tsx'

interface GroupsCardProps {
  readonly groups: readonly ModifierGroupSummary[]
  readonly mayManage: boolean
  /** Resolves once `groups` has been reloaded. */
  readonly onSaved: () => Promise<void>
}

/** The option groups, and the editor of the chosen or a new one. */
export function GroupsCard({ groups, mayManage, onSaved }: GroupsCardProps) {
  const t = useT()
  const direction = useDirection()
  const [draft, setDraft] = useState(NEW_GROUP)
  // The draft that the last save opened, compared by identity. The saved mark shows while `draft`
  // is this same object; an edit makes a new object and so ends it.
  const [savedDraft, setSavedDraft] = useState<GroupDraft>()
  const { sent, sending, forget } = useSent<GroupDraft>()
  const { isBusy, error, run, clearError } = useAction()

  // Clears the last error and what `useSent` remembers before the switch, so that neither carries
  // over from the group that was open before.
  function open(opened: GroupDraft) {
    clearError()
    forget()
    setDraft(opened)
  }

  function save(event: SubmitEvent) {
    event.preventDefault()
    void run(async () => {
      // A new group has nothing stored to merge with, so the list is not read for it. If an
      // existing group is no longer in the list, `stored` is undefined and the draft is sent as
      // entered.
      const all = draft.group ? await ipcClient.modifiers.listGroups() : []
      const stored = all.find(({ id }) => id === draft.group?.id)
      const latest = stored ? draftOver(sent, draft, stored) : draft
      // The request is built from `latest`, but `draft` is what gets recorded as sent: `draftOver`
      // takes the sent drafts next to the entered one, and both have to be what the user had on
      // screen.
      const saved = draftOf(await sending(draft, ipcClient.modifiers.saveGroup(groupRequest(latest))))
      await onSaved()
      // `open` and `setSavedDraft` must get the same object. Calling `draftOf` a second time would
      // give an equal but different one, and the saved mark would not appear.
      open(saved)
      setSavedDraft(saved)
    })
  }

  return (
    <Card className="flex min-w-0 flex-col gap-4 p-5">
      <div className="flex min-h-11 items-center justify-between gap-3">
        <h2 className="text-large font-semibold">{t(menuOptions.groupsTitle)}</h2>
        {mayManage && (
          <Button disabled={isBusy} onClick={() => open(NEW_GROUP)}>
            <Plus />
            {t(menuOptions.newGroup)}
          </Button>
        )}
      </div>
      <div className="flex min-h-11 flex-wrap items-center gap-2">
        {groups.map(group => (
          <PickButton
            key={group.id}
            isPicked={group.id === draft.group?.id}
            disabled={isBusy}
            onClick={() => open(draftOf(group))}
          >
            <span>
              <bdi>{resolveProductDisplayName(group, direction)}</bdi> ({group.options.length})
            </span>
            {!group.isActive && <ActiveBadge isActive={false} />}
          </PickButton>
        ))}
        {groups.length === 0 && <p className="text-quiet">{t(menuOptions.noGroups)}</p>}
      </div>
      {mayManage && (
        <form className="flex flex-col gap-4 border-t pt-4" onSubmit={save}>
          <GroupFields draft={draft} onChange={setDraft} />
          <SaveLine
            label={t(menuOptions.saveGroup)}
            disabled={isBusy || !shownName(draft, direction).trim()}
            isSaved={draft === savedDraft}
            error={error?.message}
          />
        </form>
      )}
    </Card>
  )
}

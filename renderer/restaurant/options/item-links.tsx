/*
 * Shows a checkbox for each option group and saves which of them an item offers. The ticks are
 * local state that starts from `linkedIds` and does not follow later changes of that prop, so the
 * parent has to give the component a `key` for each item, as `LinksCard` does. A save sends the
 * whole list of ticked ids, then marks it as saved and tells the parent.
 */
import { type SubmitEvent, useId, useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { resolveProductDisplayName } from '#common/product-display-name.ts'
import type { ModifierGroupSummary } from '#contract/modifiers.ts'
import type { SafeProductSummary } from '#contract/products.ts'
import { ActiveBadge } from '#renderer/ui/active-badge.tsx'
import { bringIntoView } from '#renderer/ui/bring-into-view.ts'
import { Checkbox } from '#renderer/ui/checkbox.tsx'
import { useDirection, useT } from '#renderer/ui/language.ts'
import { useAction } from '#renderer/ui/use-action.ts'
import { menuOptions } from './option-labels.ts'
import { SaveLine } from './save-line.tsx'

interface ItemLinksProps {
  readonly item: SafeProductSummary
  /** The groups that the item offered when it was chosen. */
  readonly linkedIds: readonly string[]
  /**
   * An id that is ticked but not in this list has no checkbox; it stays in the ticks and is sent
   * along with the next save.
   */
  readonly groups: readonly ModifierGroupSummary[]
  readonly mayManage: boolean
  readonly onSaved: () => void
}

/** Ticks an item's groups. The register offers them in the order of ticking. */
export function ItemLinks({ item, linkedIds, groups, mayManage, onSaved }: ItemLinksProps) {
  const t = useT()
  const direction = useDirection()
  const headingId = useId()
  const [tickedIds, setTickedIds] = useState(linkedIds)
  // The ticks of the last save, compared by identity. `tick` builds a new array on every call, so
  // the saved mark goes out at the next change, even if that change is undone again.
  const [savedIds, setSavedIds] = useState<readonly string[]>()
  const { isBusy, error, run } = useAction()

  // A new tick goes to the end and removing one keeps the order of the rest: with a, b, c ticked,
  // unticking a and ticking it again gives b, c, a.
  const tick = (id: string, isTicked: boolean) =>
    setTickedIds(isTicked ? [...tickedIds, id] : tickedIds.filter(other => other !== id))

  function save(event: SubmitEvent) {
    event.preventDefault()
    void run(async () => {
      await ipcClient.modifiers.setProductGroups(item.id, [...tickedIds])
      // This is the array from the render in which the form was submitted. The checkboxes stay
      // usable during the call, and a tick made meanwhile is in a newer array, so it is not marked
      // as saved.
      setSavedIds(tickedIds)
      onSaved()
    })
  }

  return (
    <form
      ref={bringIntoView}
      aria-labelledby={headingId}
      className="flex scroll-mb-6 flex-col gap-3 border-t pt-4"
      onSubmit={save}
    >
      <h3 id={headingId} className="font-medium wrap-anywhere">
        {t(menuOptions.groupsOf)} <bdi>{resolveProductDisplayName(item, direction)}</bdi>
      </h3>
      <div className="grid grid-cols-2 gap-x-4 wrap-anywhere">
        {groups.map(group => (
          <Checkbox
            key={group.id}
            className="py-3"
            checked={tickedIds.includes(group.id)}
            disabled={!mayManage}
            onCheckedChange={isTicked => tick(group.id, isTicked)}
          >
            <bdi>{resolveProductDisplayName(group, direction)}</bdi>{' '}
            {!group.isActive && <ActiveBadge isActive={false} />}
          </Checkbox>
        ))}
        {groups.length === 0 && <p className="col-span-2 text-quiet">{t(menuOptions.noGroups)}</p>}
      </div>
      {mayManage && (
        <SaveLine
          label={t(menuOptions.saveLinks)}
          disabled={isBusy}
          isSaved={tickedIds === savedIds}
          error={error?.message}
        />
      )}
    </form>
  )
}

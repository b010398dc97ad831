/*
 * Shows one role's permissions as grouped checkboxes and saves the edited set as a whole. Ticking
 * changes only a local copy of the keys; the save button sends that copy through `onSave`. On each
 * render the role is compared with the one the copy was taken from, and the copy starts over when
 * they differ, so one mounted instance can serve one role after another.
 */
import { useState } from 'react'
import { builtInName } from '#common/built-in-names.ts'
import type { PermissionDefinition, SafeRoleSummary, UpdateRolePermissionsInput } from '#contract/access.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { Badge } from '#renderer/ui/badge.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { Checkbox } from '#renderer/ui/checkbox.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { useDirection, useT } from '#renderer/ui/language.ts'
import { useAction } from '#renderer/ui/use-action.ts'
import { formatPermissionLabel, permissionGroupLabel } from './permission-labels.ts'
import { withTick } from './tick.ts'
import { users } from './users-labels.ts'

interface PermissionMatrixProps {
  readonly role: SafeRoleSummary
  /**
   * Decides which checkboxes appear. A key that the role has but this list lacks gets no checkbox,
   * yet stays in `keys` and is sent again on saving.
   */
  readonly permissions: readonly PermissionDefinition[]
  readonly canEdit: boolean
  /**
   * Receives the full set of keys, not the changes, so an unticked permission is expressed by its
   * absence.
   */
  readonly onSave: (input: UpdateRolePermissionsInput) => Promise<void>
}

/** All permissions as checkboxes, ticked where the role has them. */
export function PermissionMatrix({ role, permissions, canEdit, onSave }: PermissionMatrixProps) {
  const t = useT()
  const direction = useDirection()
  const saving = useAction()
  // Compares by content, since a reload may bring new objects with the same data. Sorting makes
  // the order irrelevant: role r1 with keys b and a gives "r1 a,b", just as with a and b.
  // `toSorted` copies, so the prop's array is not reordered.
  const stored = `${role.id} ${role.permissionKeys.toSorted()}`
  const [startedFrom, setStartedFrom] = useState(stored)
  const [keys, setKeys] = useState(role.permissionKeys)
  // keep unsaved ticks across a reload, unless the role or its stored permissions changed
  if (startedFrom !== stored) {
    // React renders again at once when state is set during render. This value has to change along
    // with the keys, or the condition would hold on each pass and never settle.
    setStartedFrom(stored)
    setKeys(role.permissionKeys)
    // Otherwise the error from saving the previous role would stay above the new one.
    saving.clearError()
  }

  // System roles are read-only even for someone who may edit: their boxes are disabled and the
  // save button is left out.
  const isEditable = canEdit && !role.isSystem
  return (
    <section className="min-w-0 px-5 pb-2 @3xl:border-s">
      <header className="sticky top-0 z-10 flex flex-wrap items-end justify-between gap-3 border-b bg-raised pt-4 pb-3">
        <div>
          <p className="text-small text-quiet">{t(users.permissionMatrix)}</p>
          <h3 className="flex items-center gap-2 text-large font-semibold">
            {builtInName(role.name, t)}
            {role.isSystem && <Badge>{t(users.protected)}</Badge>}
          </h3>
        </div>
        {isEditable && (
          <Button
            size="small"
            look="primary"
            disabled={saving.isBusy}
            onClick={() => saving.run(() => onSave({ roleId: role.id, permissionKeys: keys }))}
          >
            {t(saving.isBusy ? common.saving : users.savePermissions)}
          </Button>
        )}
        {saving.error && (
          <div className="basis-full">
            <Alert>{saving.error.message}</Alert>
          </div>
        )}
      </header>
      <div className="mt-4 columns-[12rem] gap-6">
        {[...Map.groupBy(permissions, permission => permission.group)].map(([group, members]) => (
          <section key={group} className="mb-5 break-inside-avoid">
            <h4 className="mb-1 text-small font-medium text-quiet">
              {permissionGroupLabel(group, direction)}
            </h4>
            {members.map(({ key }) => (
              <Checkbox
                key={key}
                checked={keys.includes(key)}
                disabled={!isEditable}
                onCheckedChange={isTicked => setKeys(withTick(keys, key, isTicked))}
                className="py-0.5"
              >
                <PermissionLabel permissionKey={key} />
              </Checkbox>
            ))}
          </section>
        ))}
      </div>
    </section>
  )
}

/** Dims the module name, which repeats on every line of its group. */
function PermissionLabel({ permissionKey }: { readonly permissionKey: string }) {
  const direction = useDirection()
  // Splits the finished label, not the key, so that translation and order stay in one place. For
  // "sales.read" `start` is "Sales" in English, but the action in Arabic, hence the two branches.
  const [start, end] = formatPermissionLabel(permissionKey, direction).split(' / ')
  return direction === 'rtl' ? (
    <>
      {start}
      <span className="text-quiet"> / {end}</span>
    </>
  ) : (
    <>
      <span className="text-quiet">{start} / </span>
      {end}
    </>
  )
}

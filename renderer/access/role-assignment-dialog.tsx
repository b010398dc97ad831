/*
 * Lets the roles of one user be ticked and sends the resulting list of ids. The outer component
 * decides whether the form exists at all, and the inner one holds the ticks for as long as it is
 * mounted. Sending and dismissing both end in `onOpenChange(false)`, which leaves it to the parent
 * to take the dialog away.
 */
import { useState } from 'react'
import { builtInName } from '#common/built-in-names.ts'
import type { AssignRolesInput, SafeRoleSummary, SafeUserSummary } from '#contract/access.ts'
import { Badge } from '#renderer/ui/badge.tsx'
import { Checkbox } from '#renderer/ui/checkbox.tsx'
import { FormDialog } from '#renderer/ui/form-dialog.tsx'
import { fill, useT } from '#renderer/ui/language.ts'
import { withTick } from './tick.ts'
import { users } from './users-labels.ts'

interface RoleAssignmentProps {
  readonly user: SafeUserSummary
  readonly roles: readonly SafeRoleSummary[]
  readonly onOpenChange: (open: boolean) => void
  readonly onSubmit: (input: AssignRolesInput) => Promise<void>
}

/**
 * Here `user` may be missing, so the dialog can be rendered before anyone has been chosen.
 */
interface RoleAssignmentDialogProps extends Omit<RoleAssignmentProps, 'user'> {
  readonly open: boolean
  readonly user?: SafeUserSummary
}

/** Mounted only while open, so it always starts from the user's current roles. */
export const RoleAssignmentDialog = ({ open, user, ...others }: RoleAssignmentDialogProps) =>
  open && user && <RoleAssignment user={user} {...others} />

function RoleAssignment({ user, roles, onOpenChange, onSubmit }: RoleAssignmentProps) {
  const t = useT()
  const offered = roles.filter(role => role.isActive)
  // The function runs on the first render only, so a later reload of `user` or `roles` leaves the
  // ticks alone.
  const [roleIds, setRoleIds] = useState(() => {
    // drop disabled roles: they have no checkbox, and would get the whole request refused
    const disabled = roles.filter(role => !role.isActive).map(role => role.id)
    // Filters by the ids known to be disabled, not by those on offer, so an id that `roles`
    // doesn't contain is kept. If the user has a, b and c, and b is disabled, the ticks start as a
    // and c.
    return user.roles.map(role => role.id).filter(id => !disabled.includes(id))
  })
  const close = () => onOpenChange(false)
  // Unticking the last role makes `canSubmit` false, so an empty list isn't offered for sending.
  return (
    <FormDialog
      title={t(users.assignRoles)}
      description={fill(t(users.chooseRolesFor), { name: user.displayName })}
      submitLabel={t(users.saveRoles)}
      canSubmit={roleIds.length > 0}
      send={() => onSubmit({ userId: user.id, roleIds })}
      onSent={close}
      onClose={close}
    >
      {offered.map(({ id, name, description, isSystem }) => (
        <Checkbox
          key={id}
          checked={roleIds.includes(id)}
          onCheckedChange={isTicked => setRoleIds(withTick(roleIds, id, isTicked))}
          description={<bdi>{description}</bdi>}
        >
          <span className="font-medium">{builtInName(name, t)}</span>{' '}
          {isSystem && <Badge>{t(users.systemRole)}</Badge>}
        </Checkbox>
      ))}
    </FormDialog>
  )
}

import { useState } from 'react'
import type { AssignRolesInput, SafeRoleSummary, SafeUserSummary } from '#contract/access.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { Badge } from '#renderer/ui/badge.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { Checkbox } from '#renderer/ui/checkbox.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { Dialog } from '#renderer/ui/dialog.tsx'
import { fill, useT } from '#renderer/ui/language.ts'
import { useAction } from '#renderer/ui/use-action.ts'
import { builtInName } from './built-in-names.ts'
import { withTick } from './tick.ts'
import { users } from './users-labels.ts'

interface RoleAssignmentProps {
  readonly user: SafeUserSummary
  readonly roles: readonly SafeRoleSummary[]
  readonly onOpenChange: (open: boolean) => void
  readonly onSubmit: (input: AssignRolesInput) => Promise<void>
}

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
  const [roleIds, setRoleIds] = useState(() => {
    // drop disabled roles: they have no checkbox, and would get the whole request refused
    const disabled = roles.filter(role => !role.isActive).map(role => role.id)
    return user.roles.map(role => role.id).filter(id => !disabled.includes(id))
  })
  const saving = useAction()

  const submit = async () => {
    if (await saving.run(() => onSubmit({ userId: user.id, roleIds }))) onOpenChange(false)
  }
  return (
    <Dialog
      open
      onOpenChange={onOpenChange}
      title={t(users.assignRoles)}
      description={fill(t(users.chooseRolesFor), { name: user.displayName })}
      onSubmit={submit}
      isBusy={saving.isBusy}
      footer={
        <>
          <Button disabled={saving.isBusy} onClick={() => onOpenChange(false)}>
            {t(common.cancel)}
          </Button>
          <Button type="submit" look="primary" disabled={saving.isBusy || roleIds.length === 0}>
            {t(saving.isBusy ? common.saving : users.saveRoles)}
          </Button>
        </>
      }
    >
      <div className="flex flex-col gap-3">
        {saving.error && <Alert>{saving.error.message}</Alert>}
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
      </div>
    </Dialog>
  )
}

/*
 * Serves both for creating and for editing an employee, told apart by whether `user` is given. The
 * fields start from that user or empty, and the input to send is rebuilt from them on each render,
 * so `send` passes on what is currently typed. A role can be picked only for a new employee; an
 * edit sends no roles at all.
 */
import { useState } from 'react'
import { builtInName } from '#common/built-in-names.ts'
import type { CreateUserInput, SafeRoleSummary, SafeUserSummary, UpdateUserInput } from '#contract/access.ts'
import { Field } from '#renderer/ui/field.tsx'
import { FormDialog } from '#renderer/ui/form-dialog.tsx'
import { Input } from '#renderer/ui/input.tsx'
import { useT } from '#renderer/ui/language.ts'
import { PasswordInput } from '#renderer/ui/password-input.tsx'
import { Select } from '#renderer/ui/select.tsx'
import { users } from './users-labels.ts'

interface UserFormProps {
  /** Absent for a new employee. */
  readonly user?: SafeUserSummary
  readonly roles: readonly SafeRoleSummary[]
  readonly onOpenChange: (open: boolean) => void
  /**
   * Gets one of two shapes: an edit carries `userId`, a new employee carries `roleIds`.
   */
  readonly onSubmit: (input: CreateUserInput | UpdateUserInput) => Promise<void>
}

/** Mounted only while open, so the form resets each time. */
export const UserFormDialog = ({ open, ...form }: UserFormProps & { readonly open: boolean }) =>
  open && <UserForm {...form} />

function UserForm({ user, roles, onOpenChange, onSubmit }: UserFormProps) {
  const t = useT()
  const [username, setUsername] = useState(user?.username ?? '')
  const [displayName, setDisplayName] = useState(user?.displayName ?? '')
  const [password, setPassword] = useState('')
  // Stays undefined until a role is picked, so the default below can still follow `roles` if they
  // change after mounting.
  const [chosenRoleId, setChosenRoleId] = useState<string>()

  const offered = roles.filter(role => role.isActive)
  // Goes by the role's `key`, not its displayed name. With admin and cashier active, cashier is
  // preselected; if cashier is disabled or absent, the first active role is.
  const usual = offered.find(role => role.key === 'cashier') ?? offered[0]
  const roleId = chosenRoleId ?? usual?.id

  const names = { username, displayName }
  // When editing, an empty password is left out, since spreading an empty string adds no property;
  // typing one adds `password`. A new employee has `password` in any case, and `roleIds` holds one
  // id, or none if there is no active role.
  const input = user
    ? { ...names, userId: user.id, ...(password && { password }) }
    : { ...names, password, roleIds: roleId ? [roleId] : [] }
  const close = () => onOpenChange(false)
  // The length message appears for a new employee once typing has begun: 7 characters bring it up,
  // 8 clear it, and an untouched field stays quiet.
  return (
    <FormDialog
      title={t(user ? users.editEmployee : users.createEmployee)}
      description={t(user ? users.editEmployeeDesc : users.createEmployeeDesc)}
      submitLabel={t(users.saveChanges)}
      send={() => onSubmit(input)}
      onSent={close}
      onClose={close}
    >
      <Field label={t(users.username)} hint={t(users.uniqueUsername)}>
        {control => (
          <Input {...control} value={username} onChange={event => setUsername(event.target.value)} />
        )}
      </Field>
      <Field label={t(users.displayName)}>
        {control => (
          <Input {...control} value={displayName} onChange={event => setDisplayName(event.target.value)} />
        )}
      </Field>
      <Field
        label={t(user ? users.newPassword : users.password)}
        hint={user && t(users.passwordOptional)}
        error={!user && password && password.length < 8 ? t(users.use8Chars) : undefined}
      >
        {control => (
          <PasswordInput
            {...control}
            autoComplete="new-password"
            value={password}
            onChange={event => setPassword(event.target.value)}
          />
        )}
      </Field>
      {!user && (
        <Field label={t(users.initialRole)}>
          {control => (
            <Select
              {...control}
              placeholder={t(users.selectRole)}
              options={offered.map(({ id, name, isSystem }) => ({
                value: id,
                text: builtInName(name, t) + (isSystem ? ` · ${t(users.systemRole)}` : ''),
              }))}
              value={roleId ?? ''}
              onValueChange={setChosenRoleId}
            />
          )}
        </Field>
      )}
    </FormDialog>
  )
}

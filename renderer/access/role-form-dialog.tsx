/*
 * Collects the key, name and details of a new role and passes them to `onSubmit`. The draft is one
 * object in state that each input updates through `edit`. The component itself doesn't unmount on
 * closing; `open` is merely passed on to `Dialog`, so resetting the draft is an explicit step
 * after a successful request.
 */
import { useState } from 'react'
import type { CreateRoleInput } from '#contract/access.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { Dialog } from '#renderer/ui/dialog.tsx'
import { Field } from '#renderer/ui/field.tsx'
import { Input } from '#renderer/ui/input.tsx'
import { useT } from '#renderer/ui/language.ts'
import { TextArea } from '#renderer/ui/text-area.tsx'
import { useAction } from '#renderer/ui/use-action.ts'
import { users } from './users-labels.ts'

interface RoleFormDialogProps {
  readonly open: boolean
  readonly onOpenChange: (open: boolean) => void
  readonly onSubmit: (input: CreateRoleInput) => Promise<void>
}

/**
 * Serves as the first draft and as the value to return to after success. `edit` copies it and
 * never changes it, so it stays empty.
 */
const EMPTY: CreateRoleInput = { key: '', name: '', description: '' }

/** Keeps the draft until the role is created, even while the dialog is closed. */
export function RoleFormDialog({ open, onOpenChange, onSubmit }: RoleFormDialogProps) {
  const t = useT()
  const [role, setRole] = useState(EMPTY)
  const creating = useAction()
  // Merges into a copy, so that typing a name keeps the key and details. It builds on the `role`
  // of the current render, so a second call in the same event would undo the first; each input
  // makes just one.
  const edit = (part: Partial<CreateRoleInput>) => setRole({ ...role, ...part })

  const submit = async () => {
    // A falsy result means the role wasn't created: the dialog stays open with the draft in place,
    // and the error appears above the fields.
    if (!(await creating.run(() => onSubmit(role)))) return
    // Without this the next opening would show the role that was just created.
    setRole(EMPTY)
    onOpenChange(false)
  }
  // Both footer buttons are disabled while the request runs, so it can't be sent twice from there.
  // The key input is fixed to left-to-right, because in a right-to-left field the dot of a
  // half-typed "inventory." would jump to the other side of the word.
  return (
    <Dialog
      open={open}
      onOpenChange={onOpenChange}
      title={t(users.createCustomRole)}
      description={t(users.createCustomRoleDesc)}
      onSubmit={submit}
      checksFields
      isBusy={creating.isBusy}
      footer={
        <>
          <Button disabled={creating.isBusy} onClick={() => onOpenChange(false)}>
            {t(common.cancel)}
          </Button>
          <Button type="submit" look="primary" disabled={creating.isBusy}>
            {t(creating.isBusy ? users.creating : users.newRole)}
          </Button>
        </>
      }
    >
      <div className="flex flex-col gap-4">
        {creating.error && <Alert>{creating.error.message}</Alert>}
        <Field label={t(users.roleKey)}>
          {control => (
            <Input
              {...control}
              required
              dir="ltr"
              placeholder="inventory.viewer"
              className="text-start font-mono"
              value={role.key}
              onChange={event => edit({ key: event.target.value })}
            />
          )}
        </Field>
        <Field label={t(common.name)}>
          {control => (
            <Input
              {...control}
              required
              value={role.name}
              onChange={event => edit({ name: event.target.value })}
            />
          )}
        </Field>
        <Field label={t(common.details)}>
          {control => (
            <TextArea
              {...control}
              required
              value={role.description}
              onChange={event => edit({ description: event.target.value })}
            />
          )}
        </Field>
      </div>
    </Dialog>
  )
}

/*
 * Shows the users with their roles and audit entries, and holds the state of the dialogs that
 * change them. What may be seen and done comes from `useUserDirectory`: `may` decides what is
 * rendered, while writes go through `change` together with the name of the permission they need.
 * The list only reports which user was picked; the page stores that user in one of three states,
 * and the matching dialog opens from it. Switching a user on or off takes two steps, first asking
 * and then confirming, and both run through `toggling`.
 */
import { Plus } from 'lucide-react'
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { AuthenticatedUser, SafeUserSummary } from '#contract/access.ts'
import { Badge } from '#renderer/ui/badge.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { useT } from '#renderer/ui/language.ts'
import { Page, PageHeader } from '#renderer/ui/page.tsx'
import { AuditLogPanel } from './audit-log-panel.tsx'
import { RoleAssignmentDialog } from './role-assignment-dialog.tsx'
import { RoleManagementPanel } from './role-management-panel.tsx'
import { useUserDirectory } from './use-user-directory.ts'
import { UserFormDialog } from './user-form-dialog.tsx'
import { UserList } from './user-list.tsx'
import { UserStatusDialog } from './user-status-dialog.tsx'
import { users } from './users-labels.ts'

interface UserManagementPageProps {
  readonly actor: AuthenticatedUser
}

/** The shop's users, the permissions of their roles, and the latest audit entries. */
export function UserManagementPage({ actor }: UserManagementPageProps) {
  const t = useT()
  const directory = useUserDirectory(actor)
  const { request, may, demand, change, toggling } = directory
  // Three cases in one value: undefined keeps the form closed, 'new' opens it without a user, and
  // a user opens it for editing that user.
  const [edited, setEdited] = useState<SafeUserSummary | 'new'>()
  const [assigning, setAssigning] = useState<SafeUserSummary>()
  const [pendingToggle, setPendingToggle] = useState<SafeUserSummary>()

  // Until the request has a value both lists are empty, so the dialogs below can be rendered from
  // the start.
  const { roles = [], permissions = [] } = request.value ?? {}
  // `demand` comes first, so if it throws, no user is stored and the confirmation does not open.
  const askToToggle = (user: SafeUserSummary) =>
    toggling.run(async () => {
      demand('users.disable')
      setPendingToggle(user)
    })
  // Both directions run under 'users.disable'; there is no separate permission for enabling. The
  // user is cleared after the call has succeeded: if it rejects, the confirmation stays open and
  // can show the error of `toggling`.
  const toggleActive = ({ id, isActive }: SafeUserSummary) =>
    toggling.run(() =>
      change('users.disable', async () => {
        await (isActive ? ipcClient.users.disable(id) : ipcClient.users.enable(id))
        setPendingToggle(undefined)
      }),
    )
  // The form's input decides the call: with a `userId` it is an update, without one a creation.
  // The status dialog is mounted only while a user is pending, since it cannot do without one.
  return (
    <Page>
      <PageHeader
        overline={t(users.permissionedWorkspace)}
        title={t(users.userManagement)}
        description={t(users.userManagementDesc)}
      >
        {may('users.create') ? (
          <Button look="primary" onClick={() => setEdited('new')}>
            <Plus />
            {t(users.createEmployee)}
          </Button>
        ) : (
          <Badge>{t(users.readOnlyAccess)}</Badge>
        )}
      </PageHeader>
      <UserList
        directory={directory}
        currentUserId={actor.id}
        onEdit={setEdited}
        onAssignRoles={setAssigning}
        onToggleActive={askToToggle}
      />
      {may('roles.read') && request.value && (
        <RoleManagementPanel
          roles={roles}
          permissions={permissions}
          canCreate={may('roles.create')}
          canEditPermissions={may('permissions.assign')}
          onCreate={input => change('roles.create', () => ipcClient.roles.create(input))}
          onSavePermissions={input =>
            change('permissions.assign', () => ipcClient.roles.updatePermissions(input))
          }
        />
      )}
      {may('audit.read') && <AuditLogPanel />}
      <UserFormDialog
        open={edited !== undefined}
        user={edited === 'new' ? undefined : edited}
        roles={roles}
        onOpenChange={() => setEdited(undefined)}
        onSubmit={input =>
          'userId' in input
            ? change('users.update', () => ipcClient.users.update(input))
            : change('users.create', () => ipcClient.users.create(input))
        }
      />
      <RoleAssignmentDialog
        open={assigning !== undefined}
        user={assigning}
        roles={roles}
        onOpenChange={() => setAssigning(undefined)}
        onSubmit={input => change('roles.assign', () => ipcClient.roles.assign(input))}
      />
      {pendingToggle && (
        <UserStatusDialog
          user={pendingToggle}
          isSubmitting={toggling.isBusy}
          error={toggling.error?.message}
          onClose={() => setPendingToggle(undefined)}
          onConfirm={() => toggleActive(pendingToggle)}
        />
      )}
    </Page>
  )
}

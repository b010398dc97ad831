/*
 * Lays out the role section: a header with the button for a new role, a list to pick from, and the
 * permission matrix of the picked role. Only the picked id and the form's open flag are kept here;
 * the role itself is looked up in `roles` on each render, so reloaded data reaches the matrix at
 * once. The callbacks for creating and saving are passed straight to the children, which track
 * their own progress and errors.
 */
import { Plus, Shield } from 'lucide-react'
import { useState } from 'react'
import { builtInName } from '#common/built-in-names.ts'
import type {
  CreateRoleInput,
  PermissionDefinition,
  SafeRoleSummary,
  UpdateRolePermissionsInput,
} from '#contract/access.ts'
import { Badge } from '#renderer/ui/badge.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { classes } from '#renderer/ui/classes.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { useT } from '#renderer/ui/language.ts'
import { Card, PageHeader } from '#renderer/ui/page.tsx'
import { PermissionMatrix } from './permission-matrix.tsx'
import { RoleFormDialog } from './role-form-dialog.tsx'
import { users } from './users-labels.ts'

interface RoleManagementPanelProps {
  readonly roles: readonly SafeRoleSummary[]
  readonly permissions: readonly PermissionDefinition[]
  /**
   * Governs only the button that opens the form; the form component is rendered either way.
   */
  readonly canCreate: boolean
  /**
   * Not the last word: the matrix also keeps system roles read-only.
   */
  readonly canEditPermissions: boolean
  readonly onCreate: (input: CreateRoleInput) => Promise<void>
  readonly onSavePermissions: (input: UpdateRolePermissionsInput) => Promise<void>
}

export function RoleManagementPanel(props: RoleManagementPanelProps) {
  const { roles, permissions, canCreate, canEditPermissions, onCreate, onSavePermissions } = props
  const t = useT()
  // Undefined until a role is clicked. It isn't reset when that role disappears; the id just stops
  // matching.
  const [chosenId, setChosenId] = useState<string>()
  const [isFormOpen, setFormOpen] = useState(false)
  // With roles a, b and c, and b chosen, a reload without b falls back to a. When the list is
  // empty `roles[0]` is undefined, and a short text takes the place of list and matrix.
  const shown = roles.find(role => role.id === chosenId) ?? roles[0]
  // The matrix has no `key`, so React keeps one instance while roles are switched, and it resets
  // its own ticks; unsaved ones are dropped on choosing another role. The form stands outside the
  // condition, so a role can be created even while the list is empty.
  return (
    <>
      <PageHeader
        isSection
        overline={t(users.rolesPermissions)}
        title={t(users.accessPolicy)}
        description={t(users.systemRolesProtected)}
      >
        {canCreate && (
          <Button size="small" onClick={() => setFormOpen(true)}>
            <Plus />
            {t(users.newRole)}
          </Button>
        )}
      </PageHeader>
      {shown ? (
        <Card className="@container">
          <div className="grid @3xl:grid-cols-[220px_minmax(0,1fr)]">
            <RoleList roles={roles} shown={shown} onChoose={setChosenId} />
            <PermissionMatrix
              role={shown}
              permissions={permissions}
              canEdit={canEditPermissions}
              onSave={onSavePermissions}
            />
          </div>
        </Card>
      ) : (
        <p className="text-quiet">{t(users.noRoles)}</p>
      )}
      <RoleFormDialog open={isFormOpen} onOpenChange={setFormOpen} onSubmit={onCreate} />
    </>
  )
}

interface RoleListProps {
  readonly roles: readonly SafeRoleSummary[]
  /**
   * Has to be an element of `roles` itself, because the list marks it by identity; a copy with the
   * same id would leave no button pressed.
   */
  readonly shown: SafeRoleSummary
  readonly onChoose: (id: string) => void
}

function RoleList({ roles, shown, onChoose }: RoleListProps) {
  const t = useT()
  return (
    <div className="top-0 grid max-h-60 grid-cols-[repeat(auto-fill,minmax(11rem,1fr))] content-start gap-1 self-start overflow-y-auto border-b p-2 @3xl:sticky @3xl:max-h-window @3xl:border-b-0">
      {roles.map(role => (
        <button
          key={role.id}
          type="button"
          aria-pressed={role === shown}
          onClick={() => onChoose(role.id)}
          className={classes(
            'flex items-start gap-2.5 rounded-small px-3 py-2 text-start transition-colors',
            role === shown ? 'bg-accent-soft text-accent-text' : 'hover:bg-sunken',
          )}
        >
          <Shield className="mt-0.5 size-4 shrink-0" aria-hidden />
          <span className="min-w-0">
            <span className="block truncate font-medium">{builtInName(role.name, t)}</span>
            <span className="mt-1 flex flex-wrap gap-1">
              <Badge>{t(role.isSystem ? users.protected : users.custom)}</Badge>
              {!role.isActive && <Badge tone="bad">{t(common.disabled)}</Badge>}
            </span>
          </span>
        </button>
      ))}
    </div>
  )
}

import { EllipsisVertical, Pencil, ShieldCheck, UserCheck, UserX } from 'lucide-react'
import type { SafeUserSummary } from '#contract/access.ts'
import { common } from '#renderer/shell/common-labels.ts'
import { fill, useT } from '#renderer/shell/language.ts'
import { Badge } from '#renderer/ui/badge.tsx'
import { DataTable, DataTableCell, DataTableHead, TableArea } from '#renderer/ui/data-table.tsx'
import { formatDateTime } from '#renderer/ui/format-date.ts'
import { IconButton } from '#renderer/ui/icon-button.tsx'
import { Menu, MenuItem, MenuSeparator } from '#renderer/ui/menu.tsx'
import { builtInName } from './built-in-names.ts'
import { users as labels } from './users-labels.ts'

interface UserActions {
  readonly onEdit: (user: SafeUserSummary) => void
  readonly onAssignRoles: (user: SafeUserSummary) => void
  readonly onToggleActive: (user: SafeUserSummary) => void
}

interface UserTableProps extends UserActions {
  readonly users: readonly SafeUserSummary[]
  readonly currentUserId: string
}

export function UserTable({ users, currentUserId, ...actions }: UserTableProps) {
  const t = useT()
  return (
    <TableArea>
      <DataTable minWidth={720}>
        <thead>
          <tr>
            <DataTableHead>{t(labels.employee)}</DataTableHead>
            <DataTableHead kind="status">{t(common.status)}</DataTableHead>
            <DataTableHead>{t(labels.roles)}</DataTableHead>
            <DataTableHead kind="date">{t(labels.lastSignIn)}</DataTableHead>
            <DataTableHead kind="actions">
              <span className="sr-only">{t(common.actions)}</span>
            </DataTableHead>
          </tr>
        </thead>
        <tbody>
          {users.map(user => (
            <tr key={user.id} className="hover:bg-surface">
              <DataTableCell>
                <p className="font-medium">{user.displayName}</p>
                <bdi dir="ltr" className="font-mono text-small text-quiet">
                  @{user.username}
                </bdi>
              </DataTableCell>
              <DataTableCell kind="status">
                {user.isActive ? (
                  <Badge tone="good">
                    <UserCheck />
                    {t(common.active)}
                  </Badge>
                ) : (
                  <Badge tone="bad">
                    <UserX />
                    {t(common.disabled)}
                  </Badge>
                )}
              </DataTableCell>
              <DataTableCell>
                {user.roles.length > 0 ? (
                  <div className="flex flex-wrap gap-1">
                    {user.roles.map(role => (
                      <Badge key={role.id}>{builtInName(role.name, t)}</Badge>
                    ))}
                  </div>
                ) : (
                  <span className="text-quiet">{t(labels.noRole)}</span>
                )}
              </DataTableCell>
              <DataTableCell kind="date">
                {user.lastLoginAt ? formatDateTime(user.lastLoginAt) : t(common.never)}
              </DataTableCell>
              <DataTableCell kind="actions">
                <UserMenu user={user} isSelf={user.id === currentUserId} {...actions} />
              </DataTableCell>
            </tr>
          ))}
        </tbody>
      </DataTable>
    </TableArea>
  )
}

interface UserMenuProps extends UserActions {
  readonly user: SafeUserSummary
  readonly isSelf: boolean
}

function UserMenu({ user, isSelf, onEdit, onAssignRoles, onToggleActive }: UserMenuProps) {
  const t = useT()
  return (
    <Menu
      trigger={
        <IconButton label={fill(t(labels.actionsFor), { name: user.displayName })}>
          <EllipsisVertical />
        </IconButton>
      }
    >
      <MenuItem icon={<Pencil />} onSelect={() => onEdit(user)}>
        {t(labels.editEmployee)}
      </MenuItem>
      <MenuItem icon={<ShieldCheck />} onSelect={() => onAssignRoles(user)}>
        {t(labels.assignRoles)}
      </MenuItem>
      <MenuSeparator />
      <MenuItem
        isDestructive
        icon={user.isActive ? <UserX /> : <UserCheck />}
        disabled={isSelf && user.isActive}
        onSelect={() => onToggleActive(user)}
      >
        {t(user.isActive ? labels.disableUserTitle : labels.reEnableUser)}
      </MenuItem>
    </Menu>
  )
}

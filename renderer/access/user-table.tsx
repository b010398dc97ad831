/*
 * Lists users in a table and ends each row with a menu of what can be done to that user. The table
 * changes nothing itself: the three callbacks pass from its props through to the menu, which calls
 * them with the row's user. The menu also works out when switching a user off is barred, from the
 * signed-in user's id and from the username of the online platform's user.
 */
import { EllipsisVertical, Pencil, ShieldCheck, UserCheck, UserX } from 'lucide-react'
import { builtInName } from '#common/built-in-names.ts'
import { ONLINE_PLATFORM_USERNAME } from '#common/online-platform-user.ts'
import type { SafeUserSummary } from '#contract/access.ts'
import { Badge } from '#renderer/ui/badge.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { formatDateTime } from '#renderer/ui/format-date.ts'
import { IconButton } from '#renderer/ui/icon-button.tsx'
import { fill, useT } from '#renderer/ui/language.ts'
import { Menu, MenuItem, MenuSeparator } from '#renderer/ui/menu.tsx'
import { RecordTable } from '#renderer/ui/record-table.tsx'
import { users as labels } from './users-labels.ts'

interface UserActions {
  readonly onEdit: (user: SafeUserSummary) => void
  readonly onAssignRoles: (user: SafeUserSummary) => void
  readonly onToggleActive: (user: SafeUserSummary) => void
}

/**
 * The callbacks are inherited, so the table can collect them as one rest object and spread them
 * into each menu.
 */
interface UserTableProps extends UserActions {
  readonly users: readonly SafeUserSummary[]
  readonly currentUserId: string
}

export function UserTable({ users, currentUserId, ...actions }: UserTableProps) {
  const t = useT()
  return (
    <RecordTable
      minWidth={720}
      rows={users}
      columns={[
        {
          title: t(labels.employee),
          // The username is isolated and set left to right, so that the @ stays in front of it on
          // a right-to-left page too.
          cell: ({ displayName, username }) => (
            <>
              <p className="font-medium wrap-anywhere">{displayName}</p>
              <bdi dir="ltr" className="text-small text-quiet wrap-anywhere">
                @{username}
              </bdi>
            </>
          ),
        },
        {
          title: t(common.status),
          kind: 'status',
          cell: ({ isActive }) => (
            <Badge tone={isActive ? 'good' : 'bad'}>
              {isActive ? <UserCheck /> : <UserX />}
              {t(isActive ? common.active : common.disabled)}
            </Badge>
          ),
        },
        {
          title: t(labels.roles),
          // A user can be without roles; the cell then says so instead of staying empty.
          cell: ({ roles }) =>
            roles.length > 0 ? (
              <div className="flex flex-wrap gap-1">
                {roles.map(role => (
                  <Badge key={role.id}>{builtInName(role.name, t)}</Badge>
                ))}
              </div>
            ) : (
              <span className="text-quiet">{t(labels.noRole)}</span>
            ),
        },
        {
          title: t(labels.lastSignIn),
          kind: 'date',
          // Without a recorded sign-in the cell reads "never", and no missing date reaches the
          // formatter.
          cell: ({ lastLoginAt }) => (lastLoginAt ? formatDateTime(lastLoginAt) : t(common.never)),
        },
        {
          title: t(common.actions),
          isTitleHidden: true,
          kind: 'actions',
          cell: user => <UserMenu user={user} isSelf={user.id === currentUserId} {...actions} />,
        },
      ]}
    />
  )
}

interface UserMenuProps extends UserActions {
  readonly user: SafeUserSummary
  /**
   * True in the row of the signed-in user, whose own access cannot be switched off here while it
   * is active.
   */
  readonly isSelf: boolean
}

function UserMenu({ user, isSelf, onEdit, onAssignRoles, onToggleActive }: UserMenuProps) {
  const t = useT()
  // Holds only while the platform's user is active. Once disabled, that user can be enabled again
  // like the others.
  const isNeeded = user.isActive && user.username === ONLINE_PLATFORM_USERNAME
  // For the platform's user the label itself gives the reason why the item is disabled. In one's
  // own row the item is disabled too, but keeps the usual label.
  const disable = isNeeded ? labels.platformUserNeeded : labels.disableUserTitle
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
        disabled={isNeeded || (isSelf && user.isActive)}
        onSelect={() => onToggleActive(user)}
      >
        {t(user.isActive ? disable : labels.reEnableUser)}
      </MenuItem>
    </Menu>
  )
}

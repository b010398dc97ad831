/*
 * Shows the signed-in user as a button and opens a menu with their name, username and roles, a way
 * to the settings and the sign-out. Access and navigation come from the shell's navigation hook,
 * and the sign-out itself belongs to the caller.
 */
import { LogOut, Settings, User } from 'lucide-react'
import { builtInName } from '#common/built-in-names.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import { auth } from '#renderer/access/auth-labels.ts'
import { settingsFields } from '#renderer/settings/settings-labels.ts'
import { Button } from '#renderer/ui/button.tsx'
import { useT } from '#renderer/ui/language.ts'
import { Menu, MenuItem, MenuLabel, MenuSeparator } from '#renderer/ui/menu.tsx'
import { shellUi } from './labels.ts'
import { useShellNavigation } from './use-shell-navigation.ts'

interface UserMenuProps {
  readonly user: AuthenticatedUser
  /**
   * Handed straight to the menu item with no question in between; what the screen shows afterwards
   * is up to the caller.
   */
  readonly onLogout: () => Promise<void>
}

export function UserMenu({ user, onLogout }: UserMenuProps) {
  const t = useT()
  // `navigate` makes the same access check again, so hiding the settings item is a matter of
  // display and not the only barrier.
  const { canAccess, navigate } = useShellNavigation(user)
  // The initials and the icon are hidden from screen readers, so the label names the button. On
  // narrow screens the icon replaces the name. For "front desk staff" the initials are F and D:
  // the first two words count, with an invisible character between the letters.
  const trigger = (
    <Button aria-label={t(shellUi.openUserMenu)} className="max-w-40 min-w-20 shrink-99! ps-1! pe-3!">
      <span
        aria-hidden
        className="flex size-7 shrink-0 items-center justify-center rounded-small bg-accent-soft text-tiny font-semibold text-accent-text"
      >
        {initials(user.displayName)}
      </span>
      <span dir="auto" className="truncate max-sm:hidden">
        {user.displayName}
      </span>
      <User className="sm:hidden" aria-hidden />
    </Button>
  )
  // `bdi` keeps the @ next to the username in a right-to-left menu. Settings are left out, not
  // greyed out, for users without access, while the sign-out is there for everyone.
  return (
    <Menu trigger={trigger}>
      <MenuLabel>
        <p className="font-semibold">{user.displayName}</p>
        <p className="text-small text-quiet">
          <bdi>@{user.username}</bdi>
        </p>
        <p className="text-small text-quiet">
          {user.roles.map(role => builtInName(role.name, t)).join(' · ')}
        </p>
      </MenuLabel>
      <MenuSeparator />
      {canAccess('settings') && (
        <MenuItem icon={<Settings aria-hidden />} onSelect={() => navigate('settings')}>
          {t(settingsFields.settingsTitle)}
        </MenuItem>
      )}
      <MenuItem icon={<LogOut className="rtl:-scale-x-100" aria-hidden />} onSelect={onLogout}>
        {t(auth.logout)}
      </MenuItem>
    </Menu>
  )
}

/** The first letters of a name's first two words. */
const initials = (displayName: string): string =>
  displayName
    .trim()
    .split(/\s+/)
    .slice(0, 2)
    .map(word => [...word][0]?.toUpperCase())
    .join('\u200c') // zero-width non-joiner: keeps Arabic letters from joining

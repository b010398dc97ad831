/*
 * Draws the bar at the top of the app, with the brand, the current branch, cashier and shift, the
 * clock, the database health and the action buttons. Branch, shift and theme are read from the
 * shell store and follow its changes; the database status, version, user and the actions for
 * refreshing and logging out are passed in. As the window gets narrower, the brand text, the
 * facts, the health and the clock are hidden by their classes, while the buttons stay.
 */
import { Building2, Languages, LogOut, Moon, Network, RefreshCw, Sun } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { builtInName } from '#common/built-in-names.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import type { DatabaseStatus } from '#contract/runtime.ts'
import { auth } from '#renderer/access/auth-labels.ts'
import { settingsFields } from '#renderer/settings/settings-labels.ts'
import { Button } from '#renderer/ui/button.tsx'
import { classes } from '#renderer/ui/classes.ts'
import { Hint } from '#renderer/ui/hint.tsx'
import { IconButton } from '#renderer/ui/icon-button.tsx'
import { toggleDirection, useDirection, useT } from '#renderer/ui/language.ts'
import { BrandMark } from './brand-mark.tsx'
import { Clock } from './clock.tsx'
import { DatabaseHealth } from './database-health.tsx'
import { shellUi } from './labels.ts'
import { NotificationsPanel } from './notifications-panel.tsx'
import { useShellStore } from './shell-store.ts'
import { SignOutDialog } from './sign-out-dialog.tsx'
import { SupportButton } from './support-button.tsx'
import { UserMenu } from './user-menu.tsx'

/**
 * A fixed caption below the database health; it doesn't change with the status.
 */
const localSharing = { en: 'Local sharing', ar: 'المشاركة المحلية' }

interface AppHeaderProps {
  readonly database: DatabaseStatus
  readonly version: string
  readonly user: AuthenticatedUser
  /**
   * While it is true, the refresh button is disabled and its icon spins, so no second refresh can
   * be started from here.
   */
  readonly isRefreshing: boolean
  /**
   * Returns nothing to wait for, so the caller has to report progress through isRefreshing.
   */
  readonly onRefresh: () => void
  /**
   * Passed to both the user menu and the sign-out dialog, so a change to it affects both.
   */
  readonly onLogout: () => Promise<void>
}

export function AppHeader({ database, version, user, isRefreshing, onRefresh, onLogout }: AppHeaderProps) {
  const t = useT()
  // Selecting one field keeps this subscription from rendering the header again when other parts
  // of the store change.
  const branch = useShellStore(state => state.branch)
  const shift = useShellStore(state => state.shift)
  // The logout icon only opens the dialog. Calling onLogout is left to the dialog, which can also
  // close itself through the setter.
  const [isSigningOut, setSigningOut] = useState(false)
  return (
    // biome-ignore lint/a11y/useAriaPropsSupportedByRole: outside of a section this is a landmark, with a name
    <header
      aria-label={t(shellUi.appHeader)}
      className="flex h-14 shrink-0 items-center gap-4 border-b bg-raised px-4 max-sm:gap-1 max-sm:px-2"
    >
      <Brand version={version} />
      <span className="h-6 border-s max-lg:hidden" aria-hidden />
      <div className="flex min-w-0 gap-4 max-lg:hidden">
        <Fact
          label={t(shellUi.branch)}
          icon={<Building2 aria-hidden />}
          value={builtInName(branch.name, t)}
          detail={branch.code}
          className="w-34"
        />
        <Fact label={t(shellUi.cashier)} value={user.displayName} />
        <Fact label={t(shellUi.shift)} value={shift.label} className="shrink-0" />
      </div>
      <div className="ms-auto flex shrink-0 items-center gap-2">
        <Clock className="px-1 font-medium tabular-nums max-md:hidden" />
        <div className="flex min-w-38 flex-col items-start max-xl:hidden">
          <DatabaseHealth status={database} />
          <span className="flex items-center gap-1.5 text-tiny text-quiet">
            <Network className="size-3.5" aria-hidden />
            {t(localSharing)}
          </span>
        </div>
        <div className="flex items-center">
          <NotificationsPanel />
          <SupportButton />
          <IconButton
            label={t(shellUi.refreshSystemHealth)}
            hint={t(shellUi.refreshLocalHealth)}
            disabled={isRefreshing}
            onClick={onRefresh}
          >
            <RefreshCw className={classes(isRefreshing && 'animate-spin')} aria-hidden />
          </IconButton>
          <DirectionButton />
          <ThemeButton />
          <IconButton label={t(auth.logout)} onClick={() => setSigningOut(true)}>
            <LogOut className="rtl:-scale-x-100" aria-hidden />
          </IconButton>
        </div>
      </div>
      <UserMenu user={user} onLogout={onLogout} />
      <SignOutDialog open={isSigningOut} onOpenChange={setSigningOut} onLogout={onLogout} />
    </header>
  )
}

/**
 * The text is fixed to left-to-right, so that the name and the 'v' before the version keep their
 * order in the Arabic layout.
 */
const Brand = ({ version }: { readonly version: string }) => (
  <div className="flex shrink-0 items-center gap-2.5">
    <BrandMark />
    <div dir="ltr" className="max-xl:hidden">
      <p className="leading-5 font-semibold">
        KOLVEN<span className="text-accent-text">POS</span>
      </p>
      <p className="text-tiny leading-4 text-quiet">v{version}</p>
    </div>
  </div>
)

interface FactProps {
  readonly label: string
  readonly value: string
  /**
   * Joined to the label in the small line: 'Branch' with 'RY-1' reads 'Branch · RY-1'. An empty
   * text counts as no detail, and the label then stands alone.
   */
  readonly detail?: string
  /**
   * Needs no size or colour of its own, because the row sets both for an svg inside it.
   */
  readonly icon?: ReactNode
  readonly className?: string
}

/**
 * The value takes its direction from its own text, since an Arabic branch name can appear in an
 * English layout. Its alignment still follows the parent, which keeps it on the same side as the
 * label below. Texts that are too long are cut off with an ellipsis.
 */
const Fact = ({ label, value, detail, icon, className }: FactProps) => (
  <div
    className={classes(
      'flex min-w-0 items-center gap-2 [&_svg]:size-4.5 [&_svg]:shrink-0 [&_svg]:text-quiet',
      className,
    )}
  >
    {icon}
    <div className="min-w-0">
      <p dir="auto" className="truncate [text-align:match-parent] leading-5 font-medium">
        {value}
      </p>
      <p className="truncate text-tiny leading-4 text-quiet">{detail ? `${label} · ${detail}` : label}</p>
    </div>
  </div>
)

function DirectionButton() {
  const t = useT()
  // The direction in use now, not the one that a click leads to.
  const label = useDirection().toUpperCase()
  // Serves as the hint and, followed by the direction, as the button's accessible name: in English
  // with left-to-right text it is 'Switch LTR / RTL LTR'. The visible text alone wouldn't say what
  // the button does.
  const name = t(settingsFields.switchDirection)
  return (
    <Hint text={name}>
      <Button
        look="ghost"
        aria-label={`${name} ${label}`}
        className="gap-1.5! px-2! text-tiny"
        onClick={toggleDirection}
      >
        <Languages aria-hidden />
        {label}
      </Button>
    </Hint>
  )
}

function ThemeButton() {
  const t = useT()
  // Decides the icon, which shows the theme that a click leads to: a sun while it is dark, a moon
  // otherwise.
  const isDark = useShellStore(state => state.theme === 'dark')
  const toggleTheme = useShellStore(state => state.toggleTheme)
  return (
    <IconButton label={t(shellUi.switchTheme)} onClick={toggleTheme}>
      {isDark ? <Sun aria-hidden /> : <Moon aria-hidden />}
    </IconButton>
  )
}

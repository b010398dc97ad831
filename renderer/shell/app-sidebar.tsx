/*
 * Draws the sidebar: a collapse button, the routes sorted into groups, and a session lock entry at
 * the foot. AppSidebar works out one flag, isNarrow, and passes it down, so that Modules and Entry
 * switch between icons alone and icons with text together. Modules filters the routes by the
 * business mode in the shell store and asks the navigation hook which ones this user may open. A
 * route that is closed to the user stays listed, but its Entry gets no press handler. After a
 * change of route or width, Modules scrolls the current entry into view.
 */
import { Lock, PanelLeftClose, PanelLeftOpen } from 'lucide-react'
import { type ReactNode, useEffect, useRef } from 'react'
import type { AuthenticatedUser } from '#contract/access.ts'
import { classes } from '#renderer/ui/classes.ts'
import { Hint } from '#renderer/ui/hint.tsx'
import { IconButton } from '#renderer/ui/icon-button.tsx'
import { useDirection, useT } from '#renderer/ui/language.ts'
import { useMedia } from '#renderer/ui/use-media.ts'
import { BrandMark } from './brand-mark.tsx'
import { shellUi } from './labels.ts'
import { SHELL_NAV_ICONS } from './nav-icons.ts'
import { isRouteVisibleForMode, NAV_GROUPS, routePhaseLabel, SHELL_ROUTES } from './routes.ts'
import { useShellStore } from './shell-store.ts'
import { useShellNavigation } from './use-shell-navigation.ts'

interface AppSidebarProps {
  readonly user: AuthenticatedUser
}

export function AppSidebar({ user }: AppSidebarProps) {
  const t = useT()
  const isCollapsed = useShellStore(state => state.sidebarCollapsed)
  const toggleSidebar = useShellStore(state => state.toggleSidebar)
  // a window just above this leaves the page as much room as the smallest one does
  const isSmallWindow = useMedia('(max-width: 1135px)')
  // The window outranks the stored choice: at 1135px or less the sidebar is narrow even while
  // sidebarCollapsed is false. The stored value isn't changed by that, so a window made wider
  // again goes back to it.
  const isNarrow = isSmallWindow || isCollapsed
  return (
    <aside
      aria-label={t(shellUi.primaryNavigation)}
      className={classes(
        'flex shrink-0 flex-col overflow-hidden border-e bg-raised transition-[width] duration-200 ease-calm',
        isNarrow ? 'w-16' : 'w-60',
      )}
    >
      <div
        className={classes(
          'flex h-11 shrink-0 items-center border-b',
          isNarrow ? 'justify-center gap-0.5' : 'ps-5 pe-2',
        )}
      >
        {isNarrow ? (
          <BrandMark size={24} />
        ) : (
          <p className="grow truncate font-semibold">{t(shellUi.operationalShell)}</p>
        )}
        <IconButton
          label={t(isNarrow ? shellUi.expandSidebar : shellUi.collapseSidebar)}
          className={classes(isNarrow && 'w-7!')}
          onClick={toggleSidebar}
        >
          {isNarrow ? (
            <PanelLeftOpen className="rtl:-scale-x-100" aria-hidden />
          ) : (
            <PanelLeftClose className="rtl:-scale-x-100" aria-hidden />
          )}
        </IconButton>
      </div>
      <Modules user={user} isNarrow={isNarrow} />
      <div className={classes('shrink-0 border-t py-1.5', !isNarrow && 'px-3.5')}>
        <Entry
          icon={<Lock aria-hidden />}
          label={t(shellUi.sessionLock)}
          name={t(shellUi.sessionLockAria)}
          hint={t(shellUi.sessionLockPhase)}
          isNarrow={isNarrow}
        />
      </div>
    </aside>
  )
}

interface ModulesProps extends AppSidebarProps {
  readonly isNarrow: boolean
}

function Modules({ user, isNarrow }: ModulesProps) {
  const t = useT()
  const mode = useShellStore(state => state.businessMode)
  const { direction, currentRouteId, navigate, canAccess } = useShellNavigation(user)
  const list = useRef<HTMLElement>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: scroll again when either changes
  useEffect(() => {
    // Effects run after the commit, so aria-current already sits on the new entry. The width
    // matters too, because headings turn into thin rules and the same entry moves up or down.
    if (list.current) reveal(list.current, '[aria-current]')
  }, [currentRouteId, isNarrow])

  // The sidebar follows the order of NAV_GROUPS and, within a group, that of SHELL_ROUTES. While
  // no mode is set, the mode filter lets the route through. A group can end up empty here; the
  // render below skips it, so no heading or rule stands over nothing.
  const groups = NAV_GROUPS.map(group => ({
    ...group,
    routes: SHELL_ROUTES.filter(
      route => route.groupId === group.id && (!mode || isRouteVisibleForMode(route.id, mode)),
    ),
  }))
  return (
    <nav
      ref={list}
      aria-label={t(shellUi.modules)}
      className={classes(
        'min-h-0 grow overflow-y-auto py-2 [scrollbar-color:var(--line)_transparent] [scrollbar-gutter:stable_both-edges]',
        !isNarrow && 'px-1',
      )}
    >
      {groups.map(
        ({ id, label, routes }) =>
          routes.length > 0 && (
            <section key={id} aria-label={t(label)} className="group">
              {isNarrow ? (
                <hr className="mx-auto my-2 w-8 group-first:hidden" />
              ) : (
                <h2 className="px-2.5 pt-3 pb-1 text-tiny font-medium text-quiet group-first:pt-1">
                  {t(label)}
                </h2>
              )}
              {routes.map(route => {
                const Icon = SHELL_NAV_ICONS[route.icon]
                const isOpenToUser = canAccess(route.id)
                const text = t(route.label)
                // Used for both the accessible name and the hint, so the reason a route is closed
                // reaches screen readers as well as the pointer. The visible label stays the short
                // text.
                const name = isOpenToUser ? text : `${text} — ${routePhaseLabel(route.id, direction)}`
                return (
                  <Entry
                    key={route.id}
                    icon={<Icon aria-hidden />}
                    label={text}
                    name={name}
                    hint={name}
                    isNarrow={isNarrow}
                    isCurrent={route.id === currentRouteId}
                    onPress={isOpenToUser ? () => navigate(route.id) : undefined}
                  />
                )
              })}
            </section>
          ),
      )}
    </nav>
  )
}

/** Sets `scrollTop`, because `scrollIntoView` would also move the Tab key's starting point. */
function reveal(list: Element, selector: string): void {
  // Without a match this is undefined and the list keeps its position, for instance when the
  // current route is filtered out by the mode.
  const entry = list.querySelector(selector)?.getBoundingClientRect()
  if (!entry) return
  const { top, bottom } = list.getBoundingClientRect()
  // At most the missing part is scrolled. With a list from 100 to 500, an entry at 520 to 556 adds
  // 56 + 0 and moves down; one at 80 to 116 adds 0 - 20 and moves up; one fully in view adds 0.
  list.scrollTop += Math.max(0, entry.bottom - bottom) + Math.min(0, entry.top - top)
}

interface EntryProps {
  readonly icon: ReactNode
  /**
   * Visible text, dropped when the sidebar is narrow. The name below is set as aria-label in both
   * widths, so an entry that shows just its icon is still announced.
   */
  readonly label: string
  readonly name: string
  readonly hint: string
  readonly isNarrow: boolean
  readonly isCurrent?: boolean
  /** Absent for a disabled entry. */
  readonly onPress?: () => void
}

/**
 * An entry without onPress is marked with aria-disabled, not with the disabled attribute. It
 * therefore still takes focus, and a keyboard user can reach it and learn its name.
 */
function Entry({ icon, label, name, hint, isNarrow, isCurrent, onPress }: EntryProps) {
  // The sidebar stands at the start edge: left in a left-to-right layout, right in a right-to-left
  // one. The hint opens the other way, over the page and not past the window's edge.
  const side = useDirection() === 'rtl' ? 'left' : 'right'
  return (
    <Hint text={hint} side={side}>
      <button
        type="button"
        aria-label={name}
        aria-current={isCurrent ? 'page' : undefined}
        aria-disabled={!onPress}
        onClick={onPress}
        className={classes(
          'flex h-9 items-center gap-3 rounded-small -outline-offset-2 transition-colors [&_svg]:size-4.5 [&_svg]:shrink-0',
          isNarrow ? 'mx-auto w-10 justify-center' : 'w-full px-2.5',
          isCurrent
            ? 'bg-accent font-medium text-on-accent outline-offset-2!'
            : onPress
              ? 'hover:bg-sunken'
              : 'text-quiet opacity-60',
        )}
      >
        {icon}
        {!isNarrow && <span className="truncate">{label}</span>}
      </button>
    </Hint>
  )
}

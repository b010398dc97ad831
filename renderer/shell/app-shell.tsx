/*
 * Lays out the signed-in window: the header and status banners on top, then the sidebar beside a
 * main column that holds the breadcrumbs, the page passed as children, a footer and the
 * diagnostics drawer. AppShell uses the diagnostics and children itself and hands the remaining
 * props on to the header in one spread. Text direction and title come from the navigation hook,
 * the theme from the shell store, so a change in either redraws this frame.
 */
import { type ReactNode, useRef } from 'react'
import type { AuthenticatedUser } from '#contract/access.ts'
import type { DatabaseStatus, DiagnosticEntry } from '#contract/runtime.ts'
import { Button } from '#renderer/ui/button.tsx'
import { useT } from '#renderer/ui/language.ts'
import { AppHeader } from './app-header.tsx'
import { AppSidebar } from './app-sidebar.tsx'
import { DeveloperAttribution } from './developer-attribution.tsx'
import { DiagnosticsDrawer } from './diagnostics-drawer.tsx'
import { shellUi } from './labels.ts'
import { ShellBreadcrumbs } from './shell-breadcrumbs.tsx'
import { useShellStore } from './shell-store.ts'
import { StatusBanners } from './status-banners.tsx'
import { SyncIndicator } from './sync-indicator.tsx'
import { useShellNavigation } from './use-shell-navigation.ts'

/** Skip link, so that keyboard users needn't tab through the whole sidebar. */
const skipToPage = { en: 'Skip to the page', ar: 'انتقل إلى الصفحة' }

interface AppShellProps {
  readonly database: DatabaseStatus
  readonly diagnostics: readonly DiagnosticEntry[]
  readonly version: string
  readonly user: AuthenticatedUser
  readonly isRefreshing: boolean
  readonly onRefresh: () => void
  readonly onLogout: () => Promise<void>
  readonly children: ReactNode
}

/** The layout around the current page. Only the page scrolls. */
export function AppShell({ diagnostics, children, ...header }: AppShellProps) {
  // Read from the rest object instead of the parameter list: destructuring it there would take it
  // out of what is spread into AppHeader.
  const { user } = header
  // Target of the skip button. The main element needs its tabIndex of -1 for focus() to work on
  // it, and that value keeps it out of the Tab order.
  const page = useRef<HTMLElement>(null)
  const t = useT()
  const theme = useShellStore(state => state.theme)
  const { direction, currentRouteId, currentTitle } = useShellNavigation(user)
  return (
    <div dir={direction} data-theme={theme} className="flex h-full flex-col">
      <Button
        className="absolute inset-s-4 top-2 z-50 not-focus:sr-only"
        onClick={() => page.current?.focus()}
      >
        {t(skipToPage)}
      </Button>
      <AppHeader {...header} />
      <StatusBanners user={user} />
      <div className="flex min-h-0 grow">
        <AppSidebar user={user} />
        <main
          ref={page}
          tabIndex={-1}
          aria-label={t(shellUi.workspace)}
          className="flex outline-none min-w-0 grow flex-col"
        >
          <div className="flex h-11 shrink-0 items-center gap-4 border-b px-6">
            <ShellBreadcrumbs routeId={currentRouteId} />
            <SyncIndicator user={user} />
            <p className="ms-auto shrink-0 font-semibold max-md:hidden">{currentTitle}</p>
          </div>
          <div className="min-h-0 grow">{children}</div>
          <footer className="flex shrink-0 justify-center border-t py-0.5">
            <DeveloperAttribution compact />
          </footer>
          <DiagnosticsDrawer diagnostics={diagnostics} />
        </main>
      </div>
    </div>
  )
}

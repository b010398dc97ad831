/*
 * Holds the shell's state in one zustand store and keeps it saved. While the module loads, the
 * stored fields are read, the direction goes to the language module and the rest is laid over the
 * defaults. From then on every change in this store or the language store writes the entry again.
 * The actions replace lists and objects instead of changing them, so that selectors notice the
 * difference.
 */
import { create } from 'zustand'
import { currentDirection, setDirection, useLanguageStore } from '#renderer/ui/language.ts'
import type { BusinessMode } from './business-modes.ts'
import { DEFAULT_ROUTE_ID, type RouteId } from './route-table.ts'
import {
  createInitialNotifications,
  type ShellNotification,
  withBranchState,
  without,
  withShiftState,
} from './shell-notifications.ts'
import { shellStorage } from './shell-storage.ts'

export type Theme = 'light' | 'dark'
export type BranchSummary = { readonly name: string; readonly code: string }
export type ShiftSummary = {
  readonly status: 'none' | 'active'
  readonly label: string
  /**
   * Null as long as no shift is open.
   */
  readonly shiftId: string | null
}

export type ShellState = {
  readonly theme: Theme
  /** Null until the business track has been read for the first time. */
  readonly businessMode: BusinessMode | null
  readonly currentRouteId: RouteId
  readonly sidebarCollapsed: boolean
  /**
   * Not among the saved fields, so it starts as false after every restart.
   */
  readonly diagnosticsExpanded: boolean
  readonly branch: BranchSummary
  readonly shift: ShiftSummary
  readonly notifications: readonly ShellNotification[]
}

type ShellActions = {
  setTheme(theme: Theme): void
  toggleTheme(): void
  setBusinessMode(mode: BusinessMode | null): void
  setCurrentRouteId(id: RouteId): void
  toggleSidebar(): void
  setDiagnosticsExpanded(expanded: boolean): void
  setBranch(branch: BranchSummary): void
  setShift(shift: ShiftSummary): void
  markNotificationRead(id: string): void
  dismissNotification(id: string): void
  markAllNotificationsRead(): void
  syncShiftNotifications(requireShiftForSales: boolean, hasActiveShift: boolean): void
  syncBranchNotifications(configured: boolean): void
}

/** Shown until the service process has answered. */
const DEFAULT_BRANCH: BranchSummary = { name: '—', code: '—' }
const DEFAULT_SHIFT: ShiftSummary = { status: 'none', label: '—', shiftId: null }

/**
 * The direction belongs to the language store, so it is split off here and doesn't end up in this
 * one.
 */
const { direction: savedDirection, ...savedState } = shellStorage.read()
// Runs before the subscriptions at the end of the module, so restoring the direction doesn't write
// the entry.
if (savedDirection) setDirection(savedDirection)

/**
 * The order matters: the saved state comes after the defaults to override them, and a field
 * missing from it keeps its default.
 */
export const useShellStore = create<ShellState & ShellActions>()(set => ({
  theme: 'light',
  businessMode: null,
  currentRouteId: DEFAULT_ROUTE_ID,
  sidebarCollapsed: false,
  diagnosticsExpanded: false,
  branch: DEFAULT_BRANCH,
  shift: DEFAULT_SHIFT,
  notifications: createInitialNotifications(),
  ...savedState,

  setTheme: theme => set({ theme }),
  toggleTheme: () => set(({ theme }) => ({ theme: theme === 'light' ? 'dark' : 'light' })),
  // Each mode has its own list of routes, so the current one may not belong to the new mode. Going
  // from null or "restaurant" to "retail" therefore returns to the default route, while setting
  // the same mode again, or null, leaves the user on their page.
  setBusinessMode: businessMode =>
    set(state =>
      businessMode && businessMode !== state.businessMode
        ? { businessMode, currentRouteId: DEFAULT_ROUTE_ID }
        : { businessMode },
    ),
  setCurrentRouteId: currentRouteId => set({ currentRouteId }),
  toggleSidebar: () => set(({ sidebarCollapsed }) => ({ sidebarCollapsed: !sidebarCollapsed })),
  setDiagnosticsExpanded: diagnosticsExpanded => set({ diagnosticsExpanded }),
  setBranch: branch => set({ branch }),
  setShift: shift => set({ shift }),
  // An unknown id changes no entry.
  markNotificationRead: id =>
    set(({ notifications }) => ({
      notifications: notifications.map(one => (one.id === id ? { ...one, read: true } : one)),
    })),
  dismissNotification: id => set(({ notifications }) => ({ notifications: without(notifications, id) })),
  markAllNotificationsRead: () =>
    set(({ notifications }) => ({ notifications: notifications.map(one => ({ ...one, read: true })) })),
  syncShiftNotifications: (requireShiftForSales, hasActiveShift) =>
    set(({ notifications }) => ({
      notifications: withShiftState(notifications, requireShiftForSales, hasActiveShift),
    })),
  syncBranchNotifications: configured =>
    set(({ notifications }) => ({ notifications: withBranchState(notifications, configured) })),
}))

/**
 * Reads both stores at the moment of saving, so it doesn't matter which of them changed.
 */
const save = () => shellStorage.write({ ...useShellStore.getState(), direction: currentDirection() })
useShellStore.subscribe(save)
// A change of direction doesn't touch the shell store, so it needs a subscription of its own to be
// saved.
useLanguageStore.subscribe(save)

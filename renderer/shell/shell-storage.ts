import type { ShellNotification } from './shell-notifications.ts'
import type { ShellState } from './shell-store.ts'

/** What outlives a restart. */
export type SavedShell = Pick<
  ShellState,
  'direction' | 'theme' | 'businessMode' | 'sidebarCollapsed' | 'notifications'
>

/** Hosted workspaces share an origin, so each has an entry of its own. */
export function storageKey(path: string): string {
  const workspace = /^\/t\/([^/]*)/.exec(path)
  return workspace ? `brisk-counter-shell:${workspace[1]}` : 'brisk-counter-shell'
}

const key = storageKey(globalThis.location?.pathname ?? '')

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null

const isOneOf =
  <Value>(...values: readonly Value[]) =>
  (value: unknown): value is Value =>
    values.some(one => one === value)

const isText = (value: unknown): value is string => typeof value === 'string'
const isFlag = isOneOf(true, false)
const isLabel = (value: unknown) => isRecord(value) && isText(value.en) && isText(value.ar)

const isNotification = (value: unknown): value is ShellNotification =>
  isRecord(value) &&
  isText(value.id) &&
  isOneOf('info', 'warning')(value.level) &&
  isLabel(value.title) &&
  isLabel(value.message) &&
  isText(value.createdAt) &&
  isFlag(value.dismissible) &&
  isOneOf(true, false, undefined)(value.read)

const isSaved: { readonly [Field in keyof SavedShell]: (value: unknown) => value is SavedShell[Field] } = {
  direction: isOneOf('rtl', 'ltr'),
  theme: isOneOf('light', 'dark'),
  businessMode: isOneOf('retail', 'restaurant', null),
  sidebarCollapsed: isFlag,
  notifications: (value): value is ShellNotification[] => Array.isArray(value) && value.every(isNotification),
}

export const shellStorage = {
  /** Gives the saved fields that can be used; without a readable entry there is none. */
  read(): Partial<SavedShell> {
    try {
      const saved: unknown = JSON.parse(localStorage.getItem(key) ?? '{}')
      if (!isRecord(saved)) return {}
      return Object.fromEntries(
        Object.entries(isSaved).flatMap(([field, fits]) =>
          fits(saved[field]) ? [[field, saved[field]]] : [],
        ),
      )
    } catch {
      return {}
    }
  },

  write({ direction, theme, businessMode, sidebarCollapsed, notifications }: SavedShell): void {
    const saved: SavedShell = { direction, theme, businessMode, sidebarCollapsed, notifications }
    try {
      localStorage.setItem(key, JSON.stringify(saved))
    } catch {
      // a full or forbidden storage: the screens go on, and start from the initial values next time
    }
  },
}

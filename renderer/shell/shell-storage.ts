/*
 * Keeps part of the shell state as one JSON entry in localStorage and checks it field by field
 * when reading it back. A field that fails its test in `isSaved` is left out, so the store's
 * default applies. Errors from the storage or the parser are swallowed in both directions.
 */
import { isJsonObject } from '#common/json-object.ts'
import type { Direction } from '#renderer/ui/language.ts'
import type { ShellNotification } from './shell-notifications.ts'
import type { ShellState } from './shell-store.ts'

/** The state persisted in localStorage. */
type SavedShell = Pick<ShellState, 'theme' | 'businessMode' | 'sidebarCollapsed' | 'notifications'> & {
  readonly direction: Direction
}

/**
 * Read once, when the module loads. "/t/olaya/" gives "olaya", while "/tables/" doesn't match
 * because a slash must follow the "t". Without a window the path counts as empty.
 */
const workspace = /^\/t\/([^/]*)/.exec(globalThis.window?.location.pathname ?? '')
/** Hosted workspaces share an origin, so each has its own storage key. */
const key = workspace ? `brisk-counter-shell:${workspace[1]}` : 'brisk-counter-shell'

const isOneOf =
  <Value>(...values: readonly Value[]) =>
  (value: unknown): value is Value =>
    values.some(one => one === value)

const isText = (value: unknown): value is string => typeof value === 'string'
const isFlag = isOneOf(true, false)
const isLabel = (value: unknown) => isJsonObject(value) && isText(value.en) && isText(value.ar)

const isNotification = (value: unknown): value is ShellNotification =>
  isJsonObject(value) &&
  isText(value.id) &&
  isOneOf('info', 'warning')(value.level) &&
  isLabel(value.title) &&
  isLabel(value.message) &&
  isText(value.createdAt) &&
  isFlag(value.dismissible) &&
  isOneOf(true, false, undefined)(value.read)

/**
 * The mapped type demands a test for every field of `SavedShell`, so a new saved field without one
 * doesn't compile.
 */
const isSaved: { readonly [Field in keyof SavedShell]: (value: unknown) => value is SavedShell[Field] } = {
  direction: isOneOf('rtl', 'ltr'),
  theme: isOneOf('light', 'dark'),
  businessMode: isOneOf('retail', 'restaurant', null),
  sidebarCollapsed: isFlag,
  // One malformed notification rejects the whole list.
  notifications: (value): value is ShellNotification[] => Array.isArray(value) && value.every(isNotification),
}

export const shellStorage = {
  /** Returns the saved fields that are valid; empty when the entry is missing or unreadable. */
  read(): Partial<SavedShell> {
    try {
      const saved: unknown = JSON.parse(window.localStorage.getItem(key) ?? '{}')
      if (!isJsonObject(saved)) return {}
      // A missing field is undefined, which none of the tests accepts, so it is dropped like an
      // invalid one.
      const sound = Object.entries(isSaved).filter(([field, fits]) => fits(saved[field]))
      return Object.fromEntries(sound.map(([field]) => [field, saved[field]]))
    } catch {
      return {}
    }
  },

  write({ direction, theme, businessMode, sidebarCollapsed, notifications }: SavedShell): void {
    // Callers pass the whole store state; picking the fields by name keeps the rest, such as the
    // current route, out of the entry.
    const saved: SavedShell = { direction, theme, businessMode, sidebarCollapsed, notifications }
    try {
      window.localStorage.setItem(key, JSON.stringify(saved))
    } catch {
      // storage is full or blocked: carry on without persisting
    }
  },
}

/*
 * Describes what sections receive, derived from the result of useSettings so that both change
 * together. NonNullable means that a form section is rendered only once the stored values exist.
 */
import type { AuthenticatedUser } from '#contract/access.ts'
import type { useSettings } from './use-settings.ts'

type Settings = ReturnType<typeof useSettings>

/** For the sections that hold no form of the page. */
export interface PanelProps {
  readonly actor: AuthenticatedUser
  readonly version: string
}

export interface FormProps extends Pick<Settings, 'may' | 'printers' | 'send' | 'save' | 'isSaving'> {
  readonly forms: NonNullable<Settings['stored']['value']>
  readonly reload: () => Promise<void>
  readonly onPasswordChanged?: () => Promise<void>
}

/*
 * Lets users change their password from a draft that the settings page holds. Typing replaces the
 * draft, and submitting hands the change to send together with the success text and the
 * onPasswordChanged callback.
 */
import { ipcClient } from '#bridge/ipc-client.ts'
import { Field } from '#renderer/ui/field.tsx'
import { useT } from '#renderer/ui/language.ts'
import { PasswordInput } from '#renderer/ui/password-input.tsx'
import { settings } from '../section-labels.ts'
import type { FormProps } from '../section-props.ts'
import { NO_PASSWORDS } from '../settings-drafts.ts'
import { SettingsForm } from './settings-form.tsx'

/**
 * Each name is at once a key of the draft and of the labels, which is why the literal types are
 * kept with as const. The first entry gets a row of its own, so the order matters for the layout.
 */
const FIELDS = [
  { name: 'currentPassword', autoComplete: 'current-password' },
  { name: 'newPassword', autoComplete: 'new-password' },
  { name: 'confirmPassword', autoComplete: 'new-password' },
] as const

/** The user's own password. A change ends all their sessions. */
export function Account({ forms, send, isSaving, onPasswordChanged }: FormProps) {
  const t = useT()
  const { draft, onChange } = forms.passwords
  // The draft is emptied only after the change went through, so a refused password leaves the
  // typed values for another try.
  const change = async () => {
    await ipcClient.settings.changePassword(draft)
    onChange(NO_PASSWORDS)
  }
  return (
    <SettingsForm
      submitLabel={settings.updatePassword}
      isSaving={isSaving}
      onSubmit={() => send(change, settings.passwordUpdatedSignIn, onPasswordChanged)}
    >
      {FIELDS.map(({ name, autoComplete }) => (
        <Field key={name} label={t(settings[name])} className="first:col-span-full">
          {control => (
            <PasswordInput
              {...control}
              autoComplete={autoComplete}
              value={draft[name]}
              onChange={event => onChange({ ...draft, [name]: event.target.value })}
            />
          )}
        </Field>
      ))}
    </SettingsForm>
  )
}

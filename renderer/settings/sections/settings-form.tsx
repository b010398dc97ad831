/*
 * Lays out the fields of a settings section above one submit button. When read-only, the fieldset
 * disables the fields together and the button is left out.
 */
import type { ReactNode } from 'react'
import { Button } from '#renderer/ui/button.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { type Label, useT } from '#renderer/ui/language.ts'

interface SettingsFormProps {
  readonly submitLabel: Label
  /**
   * Disables the button but not the fields. A disabled submit button also keeps Enter from
   * submitting the form.
   */
  readonly isSaving: boolean
  readonly isReadOnly?: boolean
  readonly onSubmit: () => void
  /** The fields, in two columns. */
  readonly children: ReactNode
}

export function SettingsForm({ submitLabel, isSaving, isReadOnly, onSubmit, children }: SettingsFormProps) {
  const t = useT()
  return (
    <form
      noValidate
      className="flex flex-col gap-5"
      onSubmit={event => {
        // Otherwise the browser would submit the form itself and load the page anew.
        event.preventDefault()
        onSubmit()
      }}
    >
      <fieldset disabled={isReadOnly} className="grid min-w-0 gap-x-5 gap-y-4 sm:grid-cols-2">
        {children}
      </fieldset>
      {!isReadOnly && (
        <Button type="submit" look="primary" className="self-start" disabled={isSaving}>
          {t(isSaving ? common.saving : submitLabel)}
        </Button>
      )}
    </form>
  )
}

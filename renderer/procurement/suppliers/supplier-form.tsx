/*
 * Draws the supplier form that the full and the quick dialog share. It holds no entries itself:
 * the caller owns the draft, each field writes its edit back through `setDraft`, and submitting
 * turns the draft into service input for the caller's `send`. The caller thereby decides whether a
 * supplier is created or updated, and how long the typed text lives.
 */
import { type Dispatch, type SetStateAction, useState } from 'react'
import { toAsciiDigits } from '#common/unicode-text.ts'
import type { CreateSupplierInput, SafeSupplierSummary } from '#contract/suppliers.ts'
import { classes } from '#renderer/ui/classes.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { Field } from '#renderer/ui/field.tsx'
import { FormDialog } from '#renderer/ui/form-dialog.tsx'
import { Input } from '#renderer/ui/input.tsx'
import { type Label, useT } from '#renderer/ui/language.ts'
import { LocaleTextInput } from '#renderer/ui/locale-text-input.tsx'
import { ProcurementAttachments } from '../procurement-attachments.tsx'
import { SupplierProfileFields } from '../supplier-profile-fields.tsx'
import { inputOf, type SupplierDraft } from './supplier-draft.ts'

interface SupplierFormProps {
  readonly title: Label
  readonly submitLabel: Label
  /** Leaves out the e-mail address and the linked products. */
  readonly isQuick?: boolean
  readonly draft: SupplierDraft
  /**
   * Must accept an updater function, as `change` passes one.
   */
  readonly setDraft: Dispatch<SetStateAction<SupplierDraft>>
  /**
   * Gets the draft after `inputOf`, so a phone of spaces arrives as null. The supplier it resolves
   * to is what `onSent` receives.
   */
  readonly send: (input: CreateSupplierInput) => Promise<SafeSupplierSummary>
  readonly onSent: (supplier: SafeSupplierSummary) => void
  readonly onClose: () => void
}

export function SupplierForm(props: SupplierFormProps) {
  const { title, submitLabel, isQuick, draft, setDraft, send, onSent, onClose } = props
  const t = useT()
  // Stays true after the first attempt to send, so the profile fields don't point out faults while
  // the user is still filling in a new form.
  const [wasSent, setWasSent] = useState(false)
  // Merges into the newest draft rather than the rendered one, so two edits before the next render
  // both count. The merge is shallow: a change to `profile` has to bring the whole profile.
  const change = (edit: Partial<SupplierDraft>) => setDraft(draft => ({ ...draft, ...edit }))
  // Phone and e-mail are written left to right in Arabic too, and merely aligned to the right
  // there. Digits are converted on every change, so the draft already holds ASCII digits before it
  // is sent.
  const contactField = (field: 'phone' | 'email', type: 'tel' | 'text', maxLength: number) => (
    <Field label={t(common[field])}>
      {control => (
        <Input
          {...control}
          type={type}
          dir="ltr"
          autoComplete="off"
          maxLength={maxLength}
          className="rtl:text-right"
          value={draft[field]}
          onChange={event => change({ [field]: toAsciiDigits(event.target.value) })}
        />
      )}
    </Field>
  )
  return (
    <FormDialog
      size="large"
      title={t(title)}
      submitLabel={t(submitLabel)}
      send={() => {
        // Set before the request starts, so the faults show whether or not the sending succeeds.
        setWasSent(true)
        return send(inputOf(draft))
      }}
      onSent={onSent}
      onClose={onClose}
    >
      <div className="grid gap-x-4 gap-y-3 border-b pb-5 sm:grid-cols-2">
        <Field label={t(common.name)} isRequired className={classes(!isQuick && 'col-span-full')}>
          {control => (
            <LocaleTextInput
              {...control}
              autoComplete="off"
              value={draft.name}
              onChange={event => change({ name: event.target.value })}
            />
          )}
        </Field>
        {contactField('phone', 'tel', 32)}
        {!isQuick && contactField('email', 'text', 120)}
      </div>
      <SupplierProfileFields
        value={draft.profile}
        onChange={profile => change({ profile })}
        showsFaults={wasSent}
        productIds={draft.productIds}
        onProductsChange={isQuick ? undefined : productIds => change({ productIds })}
      />
      <ProcurementAttachments value={draft.attachments} onChange={attachments => change({ attachments })} />
    </FormDialog>
  )
}

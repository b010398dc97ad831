/*
 * Edits a draft of the account and hands the trimmed result to `onSave`; it sends nothing itself.
 * The caller's `isBusy` disables the buttons and changes the save label while something is
 * running. Without `onCancel` there is no cancel button.
 */
import { useState } from 'react'
import type { PlatformAccount } from '#contract/online.ts'
import { Button } from '#renderer/ui/button.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { DraftField } from '#renderer/ui/draft-field.tsx'
import { useT } from '#renderer/ui/language.ts'
import { Card } from '#renderer/ui/page.tsx'
import { site } from './site-labels.ts'

interface AccountFormProps {
  readonly account: PlatformAccount | null
  readonly isBusy: boolean
  readonly onSave: (account: PlatformAccount) => void
  /** Absent while there is nothing to go back to. */
  readonly onCancel?: () => void
}

/** The shop's account on the ordering platform, to which its site belongs. */
export function AccountForm({ account, isBusy, onSave, onCancel }: AccountFormProps) {
  const t = useT()
  // The account is read only on the first render, so a reload in the background doesn't overwrite
  // what is being typed. Null becomes an empty string, as the fields work on text.
  const [draft, setDraft] = useState({
    code: account?.code ?? '',
    customerNumber: account?.customerId ?? '',
  })
  // Trimmed once, for both the check and the sending: a code of spaces alone counts as empty and
  // keeps the save button disabled.
  const code = draft.code.trim()
  const form = { draft, onChange: setDraft, maxLength: 128, isLatin: true }
  return (
    <Card className="max-w-3xl">
      <form
        noValidate
        className="flex flex-col gap-5 p-5"
        onSubmit={event => {
          // Without this the browser would submit the form itself and reload the window.
          event.preventDefault()
          // The customer number is optional: " 42 " is saved as "42", and blanks alone as null
          // rather than as an empty string.
          onSave({ code, customerId: draft.customerNumber.trim() || null })
        }}
      >
        <div>
          <h2 className="text-large font-semibold">{t(site.account)}</h2>
          <p className="text-quiet">{t(site.accountHint)}</p>
        </div>
        <div className="grid gap-x-5 gap-y-4 sm:grid-cols-2">
          <DraftField {...form} name="code" label={site.accountCode} isRequired />
          <DraftField
            {...form}
            name="customerNumber"
            label={site.customerNumber}
            hint={site.customerNumberHint}
          />
        </div>
        <div className="flex gap-2">
          <Button type="submit" look="primary" disabled={isBusy || code === ''}>
            {t(isBusy ? common.saving : common.save)}
          </Button>
          {onCancel && (
            <Button disabled={isBusy} onClick={onCancel}>
              {t(common.cancel)}
            </Button>
          )}
        </div>
      </form>
    </Card>
  )
}

/*
 * Collects the code, type, names and parent of a new account and sends them as one request. The
 * request is rebuilt from the state on each render, and the contract's schema decides whether it
 * can be sent, so the dialog does not repeat those rules. The component renders nothing while
 * closed but keeps its state as long as it is mounted, so a draft outlives closing. After a save
 * the fields are emptied and the type stays.
 */
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { createAccountInputSchema } from '#contract/accounting.ts'
import type { AccountSummary, AccountType } from '#contract/accounting-results.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { Field } from '#renderer/ui/field.tsx'
import { FormDialog } from '#renderer/ui/form-dialog.tsx'
import { TextField } from '#renderer/ui/form-fields.tsx'
import { Input } from '#renderer/ui/input.tsx'
import { useT } from '#renderer/ui/language.ts'
import { Select } from '#renderer/ui/select.tsx'
import { accounting, accountTypes } from '../accounting-labels.ts'
import { codeAndName } from '../names.ts'
import { dialogLabels } from './dialog-labels.ts'

interface AccountDialogProps {
  readonly open: boolean
  readonly accounts: readonly AccountSummary[]
  readonly onClose: () => void
  readonly onSaved: () => void
}

/**
 * The choices come from the very schema that checks the request, so the list offers no type which
 * that schema would refuse.
 */
const TYPES = createAccountInputSchema.shape.type.options
/**
 * The type is held in a state of its own, because resetting the form to this object must not touch
 * it.
 */
const BLANK = { code: '', nameAr: '', nameEn: '', parentId: '' }

/** Adds an account to the chart. The next one starts with the same type. */
export function AccountDialog({ open, accounts, onClose, onSaved }: AccountDialogProps) {
  const t = useT()
  const [type, setType] = useState<AccountType>('expense')
  const [form, setForm] = useState(BLANK)
  // Has to stay below the hooks: React needs the same hooks in the same order on each render, open
  // or closed.
  if (!open) return null
  // Builds on the form of the current render, so two calls in one event would lose the first
  // change. Put fields that change together into one call.
  const edit = (change: Partial<typeof BLANK>) => setForm({ ...form, ...change })
  // The list of parents uses an empty string for "none", while the request carries null for it.
  const request = { ...form, type, parentId: form.parentId || null }
  // A parent is a heading, an account that takes no postings itself, and has the type of the new
  // account. With `expense` chosen, a revenue heading is not listed.
  const headings = accounts.filter(account => !account.isPostable && account.type === type)
  return (
    <FormDialog
      title={t(accounting.newAccount)}
      submitLabel={t(common.save)}
      canSubmit={createAccountInputSchema.safeParse(request).success}
      send={() => ipcClient.accounting.createAccount(request)}
      onSent={() => {
        setForm(BLANK)
        onSaved()
      }}
      onClose={onClose}
    >
      <div className="grid grid-cols-2 gap-4">
        <Field label={t(accounting.code)} hint={t(dialogLabels.accountCode)}>
          {control => (
            <Input
              {...control}
              dir="ltr"
              autoComplete="off"
              className="tabular-nums rtl:text-right"
              value={form.code}
              onChange={event => edit({ code: event.target.value })}
            />
          )}
        </Field>
        <Field label={t(common.type)}>
          {control => (
            <Select
              {...control}
              options={TYPES.map(value => ({ value, text: t(accountTypes[value]) }))}
              value={type}
              onValueChange={type => {
                setType(type)
                // The parent chosen before belongs to the former type. Its heading would vanish
                // from the list, yet its id would still be in the request.
                edit({ parentId: '' })
              }}
            />
          )}
        </Field>
        <TextField
          label={`${t(common.name)} (AR)`}
          maxLength={120}
          value={form.nameAr}
          onValueChange={nameAr => edit({ nameAr })}
        />
        <TextField
          label={`${t(common.name)} (EN)`}
          maxLength={120}
          value={form.nameEn}
          onValueChange={nameEn => edit({ nameEn })}
        />
      </div>
      <Field label={t(accounting.account)}>
        {control => (
          <Select
            {...control}
            options={[
              { value: '', text: '—' },
              ...headings.map(heading => ({ value: heading.id, text: codeAndName(heading, t) })),
            ]}
            value={form.parentId}
            onValueChange={parentId => edit({ parentId })}
          />
        )}
      </Field>
    </FormDialog>
  )
}

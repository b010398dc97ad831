/*
 * Asks for the details of the company and the device, and creates the device from them. What is
 * typed lives in `form`; a submit puts a copy in `submitted`, and the field problems are worked
 * out from that copy, so they don't show before the first submit or change while the user types. A
 * submit goes through `problemsOf`, then `createDevice`, and only then `onSuccess`.
 */
import { type FormEvent, type ReactNode, useEffect, useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { toAsciiDigits } from '#common/unicode-text.ts'
import { Button } from '#renderer/ui/button.tsx'
import { Field } from '#renderer/ui/field.tsx'
import { LocaleTextInput } from '#renderer/ui/locale-text-input.tsx'
import { Card } from '#renderer/ui/page.tsx'
import { Select } from '#renderer/ui/select.tsx'
import { useAction } from '#renderer/ui/use-action.ts'
import { useRequest } from '#renderer/ui/use-request.ts'
import {
  type DeviceForm,
  NEW_DEVICE,
  prefilled,
  problemsOf,
  type TextName,
  toRequest,
} from './device-form.ts'
import { ErrorLine } from './error-line.tsx'
import {
  ENVIRONMENT_OPTIONS,
  INVOICE_TYPE_OPTIONS,
  type SetupField,
  setup,
  setupFields,
} from './setup-labels.ts'

/**
 * The order in these two lists is the order on screen. `as const` keeps the names literal, so that
 * `textField` accepts them; `commonName` is placed by hand in the device group.
 */
const COMPANY = ['organizationName', 'vatNumber', 'crNumber', 'branchName'] as const
const ADDRESS = ['buildingNumber', 'street', 'district', 'city', 'postalCode', 'location'] as const

export function DeviceSetupForm({ onSuccess }: { readonly onSuccess: () => Promise<void> }) {
  const [form, setForm] = useState(NEW_DEVICE)
  const [submitted, setSubmitted] = useState<{ readonly form: DeviceForm; readonly at: number }>()
  const creation = useAction()
  // Merges into the latest state rather than the rendered one, so typing and a profile that
  // arrives late don't undo each other.
  const change = (values: Partial<DeviceForm>) => setForm(form => ({ ...form, ...values }))

  // it only saves typing, so its failure isn't shown
  const company = useRequest(() => ipcClient.printing.getConfig(), []).value?.company
  // Depends on the profile alone. If it also ran at each keystroke, a field that the user has just
  // emptied would be filled again at once.
  useEffect(() => {
    if (company) setForm(form => prefilled(form, company))
  }, [company])

  // The form is `noValidate`, so the browser's own checks don't step in and the rules of
  // `problemsOf` decide alone.
  async function submit(event: FormEvent) {
    event.preventDefault()
    // Set before the check, because a form with problems needs the copy too: the messages and the
    // red marks come from it.
    setSubmitted({ form, at: event.timeStamp })
    if (problemsOf(form).length > 0) return
    // `onSuccess` waits for a truthy result of the creation; otherwise the form stays as typed.
    if (await creation.run(() => ipcClient.zatca.createDevice(toRequest(form)))) await onSuccess()
  }

  const problems = submitted ? problemsOf(submitted.form) : []
  // Without problems the join gives an empty text, which is falsy, so the error of the creation
  // gets its turn. Field problems therefore hide an older creation error.
  const error = problems.map(({ text }) => text).join(' — ') || creation.error?.message
  // A field is marked only while it still holds the text that was submitted. Submit '12' as the
  // building number and it is marked; type '123' and the mark goes, though the message below stays
  // until the next submit.
  const textField = (name: TextName) => (
    <SetupTextField
      key={name}
      field={setupFields[name]}
      isInvalid={form[name] === submitted?.form[name] && problems.some(({ field }) => field === name)}
      value={form[name]}
      onValueChange={value => change({ [name]: value })}
    />
  )
  return (
    <form noValidate onSubmit={submit} className="flex flex-col gap-4">
      <Group legend={setup.company}>{COMPANY.map(textField)}</Group>
      <Group legend={setup.address}>{ADDRESS.map(textField)}</Group>
      <Group legend={setup.device}>
        {textField('commonName')}
        <Field label={setup.environment} isRequired>
          {control => (
            <Select
              {...control}
              options={ENVIRONMENT_OPTIONS}
              value={form.environment}
              onValueChange={environment => change({ environment })}
            />
          )}
        </Field>
        <Field label={setup.invoiceType}>
          {control => (
            <Select
              {...control}
              options={INVOICE_TYPE_OPTIONS}
              value={form.invoiceType}
              onValueChange={invoiceType => change({ invoiceType })}
            />
          )}
        </Field>
      </Group>
      {/* the key remounts it at each submit, so that it scrolls into sight again */}
      <ErrorLine key={submitted?.at} text={error} />
      <Button type="submit" look="primary" className="self-end" disabled={creation.isBusy}>
        {creation.isBusy ? setup.creating : setup.create}
      </Button>
    </form>
  )
}

/**
 * Grid children don't shrink below their content by default; `*:min-w-0` lets the fields narrow to
 * their column.
 */
const Group = ({ legend, children }: { readonly legend: string; readonly children: ReactNode }) => (
  <Card className="p-5">
    <fieldset className="grid gap-4 sm:grid-cols-2 *:min-w-0">
      <legend className="mb-3 text-large font-semibold">{legend}</legend>
      {children}
    </fieldset>
  </Card>
)

interface SetupTextFieldProps {
  readonly field: SetupField
  readonly isInvalid: boolean
  readonly value: string
  readonly onValueChange: (text: string) => void
}

/**
 * A field with an `entry` is typed from left to right and passes through `toAsciiDigits` before it
 * reaches the form, since the rules refuse digits such as '٢٣٢٢'. Free texts are kept as typed.
 * `isInvalid || undefined` drops the attribute altogether when there is nothing to report.
 */
const SetupTextField = ({ field, isInvalid, value, onValueChange }: SetupTextFieldProps) => (
  <Field label={field.label} hint={field.hint} isRequired>
    {control => (
      <LocaleTextInput
        {...control}
        aria-invalid={isInvalid || undefined}
        autoComplete="off"
        dir={field.entry && 'ltr'}
        inputMode={field.entry === 'digits' ? 'numeric' : undefined}
        placeholder={field.placeholder}
        value={value}
        onChange={({ target: { value } }) => onValueChange(field.entry ? toAsciiDigits(value) : value)}
      />
    )}
  </Field>
)

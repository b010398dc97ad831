/*
 * Collects the area, code, name and seats of a new table and saves it as an active one over IPC.
 * The fields stay text in one form object, and each render derives from it the values to send and
 * whether the seats are acceptable. That one check both enables the save button and shows the
 * error at the field. After a save the form is blanked before the page hears of it.
 */
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { saveRestaurantTableInputSchema } from '#contract/restaurant.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { Field } from '#renderer/ui/field.tsx'
import { FormDialog } from '#renderer/ui/form-dialog.tsx'
import { NumberField, TextField } from '#renderer/ui/form-fields.tsx'
import { useT } from '#renderer/ui/language.ts'
import { LocaleTextInput } from '#renderer/ui/locale-text-input.tsx'
import { type Option, Select } from '#renderer/ui/select.tsx'
import { tableLabels } from './table-labels.ts'

/**
 * The areas arrive as ready options, with their names already in the user's language; the "no
 * area" choice is added in front of them here.
 */
interface NewTableDialogProps {
  readonly open: boolean
  readonly areas: readonly Option<string>[]
  readonly sortOrder: number
  readonly onSaved: () => void
  readonly onClose: () => void
}

/**
 * Seats are text as well, so that an empty field can be told from a typed 0. It serves both as the
 * first state and as the reset after a save.
 */
const BLANK = { areaId: '', code: '', name: '', seats: '' }

/** What was typed survives a cancel. */
export function NewTableDialog({ open, areas, sortOrder, onSaved, onClose }: NewTableDialogProps) {
  const t = useT()
  const [form, setForm] = useState(BLANK)
  if (!open) return null

  // Empty is tested first because Number('') is 0: an empty field gives null, '4' gives 4, and
  // text that is no number gives NaN, which is left to the schema.
  const seats = form.seats === '' ? null : Number(form.seats)
  // Borrows the rule for seats from the input schema of the contract, so the dialog keeps no
  // limits of its own. safeParse reports a bad value instead of throwing during the render.
  const areSeatsValid = saveRestaurantTableInputSchema.shape.seats.safeParse(seats).success
  // Blank choices become absent values: the '' of "no area" turns into null, and a name of spaces
  // only into undefined.
  const table = { areaId: form.areaId || null, code: form.code, name: form.name.trim() || undefined, seats }
  return (
    <FormDialog
      title={t(tableLabels.newTable)}
      submitLabel={t(common.save)}
      canSubmit={form.code.trim() !== '' && areSeatsValid}
      send={() => ipcClient.tables.saveTable({ ...table, sortOrder, isActive: true })}
      onSent={() => {
        setForm(BLANK)
        onSaved()
      }}
      onClose={onClose}
    >
      <div className="thumb-sized grid grid-cols-2 gap-4">
        <Field label={t(tableLabels.area)}>
          {control => (
            <Select
              {...control}
              options={[{ value: '', text: t(tableLabels.noArea) }, ...areas]}
              value={form.areaId}
              onValueChange={areaId => setForm({ ...form, areaId })}
            />
          )}
        </Field>
        <Field label={t(tableLabels.code)} isRequired>
          {control => (
            <LocaleTextInput
              {...control}
              className="font-mono rtl:text-right"
              autoComplete="off"
              placeholder="T01"
              maxLength={32}
              value={form.code}
              onChange={event => setForm({ ...form, code: event.target.value })}
            />
          )}
        </Field>
        <TextField
          label={t(tableLabels.name)}
          placeholder={t(tableLabels.nameHint)}
          maxLength={120}
          value={form.name}
          onValueChange={name => setForm({ ...form, name })}
        />
        <NumberField
          label={t(tableLabels.seats)}
          placeholder="4"
          error={areSeatsValid ? undefined : t(tableLabels.seatsOutOfRange)}
          value={form.seats}
          onValueChange={seats => setForm({ ...form, seats })}
        />
      </div>
    </FormDialog>
  )
}

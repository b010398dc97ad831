/*
 * Edits a line's add-on as a local draft that reaches the register store only on saving.
 * Cancelling or closing the dialog drops the draft and leaves the line as it was. The same schema
 * and length limit from the sales contract guard the field and the save button.
 */
import { useState } from 'react'
import { MANUAL_ADDITION_MAX_LENGTH, manualAdditionSchema } from '#contract/sales.ts'
import type { RegisterCartLine } from '#renderer/sales/cart/cart-line.ts'
import { registerStore } from '#renderer/sales/cart/register-store.ts'
import { Button } from '#renderer/ui/button.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { Dialog } from '#renderer/ui/dialog.tsx'
import { Field } from '#renderer/ui/field.tsx'
import { useT } from '#renderer/ui/language.ts'
import { LocaleTextInput } from '#renderer/ui/locale-text-input.tsx'
import { cafeRegister } from './cafe-register-labels.ts'

interface AddOnDialogProps {
  readonly line: RegisterCartLine
  /**
   * Runs after a save as well as on cancelling, so it can't be taken as a sign that something
   * changed.
   */
  readonly onClose: () => void
}

/** Writes, changes or removes a line's free add-on. */
export function AddOnDialog({ line, onClose }: AddOnDialogProps) {
  const t = useT()
  // Taken from the line once, on mounting; showing another line needs a new mount, or the old
  // draft stays.
  const [text, setText] = useState(line.manualAddition)
  function save() {
    // Goes by the line's key, as one product can be on several lines with different options.
    registerStore.getState().setManualAddition(line.key, text)
    onClose()
  }
  return (
    <Dialog
      open
      onOpenChange={onClose}
      title={`${t(cafeRegister.addOn)} — ${line.name}`}
      description={t(cafeRegister.addOnExplanation)}
      onSubmit={save}
      footer={
        <>
          <Button size="large" onClick={onClose}>
            {t(common.cancel)}
          </Button>
          <Button
            type="submit"
            size="large"
            look="primary"
            disabled={!manualAdditionSchema.safeParse(text).success}
          >
            {t(common.save)}
          </Button>
        </>
      }
    >
      <Field label={t(cafeRegister.addOnField)}>
        {control => (
          <LocaleTextInput
            {...control}
            autoComplete="off"
            maxLength={MANUAL_ADDITION_MAX_LENGTH}
            placeholder={t(cafeRegister.addOnExample)}
            className="h-11! text-large"
            value={text}
            onChange={event => setText(event.target.value)}
          />
        )}
      </Field>
    </Dialog>
  )
}

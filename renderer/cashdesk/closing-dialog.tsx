/*
 * Compares the counted cash with the expected amount and sends the count with notes. The typed
 * text is the state; compareCount derives the amount and the difference from it at each render,
 * and FormDialog supplies the key for sending.
 */
import { type ReactNode, useState } from 'react'
import { formatMoney } from '#common/format-money.ts'
import { typedAmount } from '#renderer/ui/amount-limit.ts'
import { classes } from '#renderer/ui/classes.ts'
import { FormDialog } from '#renderer/ui/form-dialog.tsx'
import { AmountField, NotesField } from '#renderer/ui/form-fields.tsx'
import { type Label, useT } from '#renderer/ui/language.ts'
import { compareCount } from './compare-count.ts'
import { Difference } from './figures.tsx'
import type { DeskDialogEnds } from './use-desk-dialog.ts'

interface ClosingDialogProps extends DeskDialogEnds {
  readonly open: boolean
  /**
   * The English texts of expected, actual and the labels in parts serve as React keys and must
   * differ.
   */
  readonly labels: Readonly<
    Record<'title' | 'expected' | 'actual' | 'difference' | 'counted' | 'submit', Label>
  >
  /** What the expected cash is made of. */
  readonly parts?: readonly (readonly [label: Label, amount: number])[]
  /**
   * Fills the count field at first, so an untouched form shows no difference.
   */
  readonly expected: number
  readonly notes: string | null
  /**
   * Handed on to FormDialog to name what is being sent.
   */
  readonly about: string
  /**
   * Receives the count rounded to the cent, and null for notes that are blank.
   */
  readonly send: (counted: number, notes: string | null, key: string) => Promise<unknown>
}

/**
 * Asks for the cash counted at the end of a shift or a session. The fields take their first values when it is
 * mounted. The difference is a preview: the service works it out again.
 */
export function ClosingDialog(props: ClosingDialogProps) {
  const t = useT()
  const { open, labels, parts = [], expected, about, send, onSent, onClose, closeAndReload } = props
  const [countedText, setCountedText] = useState(String(expected))
  const [notes, setNotes] = useState(props.notes ?? '')
  // Comes after the hooks, which React needs in the same order at each render. What was typed
  // outlasts closing if the dialog stays mounted.
  if (!open) return null
  // With 250 expected, "247.50" gives a difference of -2.50. Text that is no amount is previewed
  // as 0, but canSubmit keeps it from being sent.
  const { counted, difference } = compareCount(countedText, expected)
  const lines = [...parts, [labels.expected, expected], [labels.actual, counted]] as const
  return (
    <FormDialog
      title={t(labels.title)}
      submitLabel={t(labels.submit)}
      canSubmit={typedAmount(countedText) !== undefined}
      about={about}
      send={key => send(counted, notes.trim() || null, key)}
      onSent={onSent}
      onClose={onClose}
      closeAndReload={() => {
        // Drops what was typed, since it was entered against figures that are about to be
        // reloaded.
        setCountedText(String(expected))
        setNotes(props.notes ?? '')
        closeAndReload()
      }}
    >
      <dl className="flex flex-col gap-1.5 rounded-medium bg-sunken px-4 py-3">
        {lines.map(([label, amount]) => (
          <Line key={label.en} label={t(label)}>
            <bdi>{formatMoney(amount)}</bdi>
          </Line>
        ))}
        <Line label={t(labels.difference)} className="border-t pt-1.5 font-semibold">
          <Difference amount={difference} />
        </Line>
      </dl>
      <AmountField label={t(labels.counted)} value={countedText} onValueChange={setCountedText} />
      <NotesField value={notes} onValueChange={setNotes} />
    </FormDialog>
  )
}

interface LineProps {
  readonly label: string
  readonly className?: string
  readonly children: ReactNode
}

/**
 * A pair for the list above; the minimum width and tabular digits keep the amounts aligned.
 */
const Line = ({ label, className, children }: LineProps) => (
  <div className={classes('flex justify-between gap-4', className)}>
    <dt>{label}</dt>
    <dd className="min-w-24 text-right tabular-nums">{children}</dd>
  </div>
)

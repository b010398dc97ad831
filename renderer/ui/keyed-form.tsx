import { type MouseEvent, type ReactNode, useEffect, useState } from 'react'
import { flushSync } from 'react-dom'
import { Button } from './button.tsx'
import { common } from './common-labels.ts'
import { FIELDS, focusField } from './field-focus.ts'
import { FormFrame, type FormTexts } from './form-frame.tsx'
import { isUnanswered } from './is-unanswered.ts'
import { useT } from './language.ts'
import { forgetUnanswered, guardUnanswered, sendOnce, unansweredEntries } from './send-once.ts'
import { useAction } from './use-action.ts'
import { useIsLate } from './use-is-late.ts'

/** A request that moves money or goods takes a key, and names what it is about, so that it is recorded once. */
export interface KeyedRequest<Result> {
  /** Such as `customer payment ${id}`: no two matters may share it. */
  readonly about: string
  /** May be called again later, so its payload must be complete. */
  readonly send: (key: string) => Promise<Result>
  /** In place of `onClose` when something may have been recorded, though no answer came. It clears a kept draft. */
  readonly closeAndReload: () => void
}

interface KeyedFormProps<Result> extends FormTexts, KeyedRequest<Result> {
  readonly onSent: (result: Result) => void | Promise<void>
  readonly onClose: () => void
  readonly children: ReactNode
}

/**
 * The form of a keyed request. When it opens on a matter that has no answer yet, it shows what was sent, and the user
 * decides whether to send that again or to enter something new.
 */
export function KeyedForm<Result>(props: KeyedFormProps<Result>) {
  const t = useT()
  const { about, send, submitLabel, onSent, onClose, closeAndReload, children, ...texts } = props
  const { isBusy, error, run, clearError } = useAction()
  const isLate = useIsLate(isBusy)
  const [kept, setKept] = useState(() => unansweredEntries<Result>(about))
  /** What had been recorded before the entries were changed. */
  const [earlier, setEarlier] = useState<{ readonly answer: Result }>()
  useEffect(() => guardUnanswered(about), [about])

  async function submit() {
    const entries = kept ?? { send, fields: children }
    const { answer, isEarlier } = await sendOnce(about, entries.send, entries.fields)
    if (isEarlier) setEarlier({ answer })
    else await onSent(answer)
  }
  function enterNew({ currentTarget: { form } }: MouseEvent<HTMLButtonElement>) {
    forgetUnanswered(about)
    flushSync(() => {
      clearError()
      setKept(undefined)
    })
    focusField(form?.querySelector(FIELDS))
  }
  function close() {
    if (error?.isRecorded) forgetUnanswered(about) // by another user
    if (earlier) void run(async () => onSent(earlier.answer))
    else if (isRepeat || error?.isRecorded) closeAndReload()
    else onClose()
  }

  const isRepeat = !earlier && (kept ?? unansweredEntries(about)) !== undefined
  const state = earlier ? common.recordedEarlier : kept && common.notYetAnswered
  return (
    <FormFrame
      {...texts}
      submitLabel={isRepeat ? t(common.sendAgain) : submitLabel}
      canSubmit={kept ? !error?.isRecorded : texts.canSubmit}
      isBusy={isBusy}
      notice={isLate ? t(common.stillTrying) : (error?.message ?? (state && t(state)))}
      isWarning={!error || isUnanswered(error)}
      closeLabel={earlier && t(common.close)}
      otherButton={
        kept &&
        !earlier && (
          <Button disabled={isBusy} onClick={enterNew}>
            {t(common.enterNew)}
          </Button>
        )
      }
      onSubmit={() => run(submit)}
      onClose={close}
    >
      {kept ? (
        <fieldset disabled className="flex min-w-0 flex-col gap-4">
          {kept.fields}
        </fieldset>
      ) : (
        children
      )}
    </FormFrame>
  )
}

import type { ReactNode } from 'react'
import { Alert } from './alert.tsx'
import { bringIntoView } from './bring-into-view.ts'
import { Button } from './button.tsx'
import { common } from './common-labels.ts'
import { Dialog } from './dialog.tsx'
import { isUnanswered } from './is-unanswered.ts'
import { useT } from './language.ts'
import { useAction } from './use-action.ts'

interface FormDialogProps<Result> {
  readonly title: string
  readonly description?: ReactNode
  readonly size?: 'medium' | 'large' | 'wide'
  readonly submitLabel: string
  /** The button's label while the request runs. */
  readonly busyLabel?: string
  readonly canSubmit?: boolean
  readonly send: () => Promise<Result>
  readonly onSent: (result: Result) => void
  readonly onClose: () => void
  /**
   * For a request that would be carried out twice if it were repeated. When no answer comes, the form can't be sent
   * again: it shows the advice, and closing it calls this `onClose`, which shows what was recorded.
   */
  readonly ifUnanswered?: { readonly advice: string; readonly onClose: () => void }
  /** The fields. */
  readonly children: ReactNode
}

/** A form that sends one request. A refusal shows above the fields, which keep their entries. */
export function FormDialog<Result>(props: FormDialogProps<Result>) {
  const t = useT()
  const { title, description, submitLabel, busyLabel = t(common.saving), canSubmit = true } = props
  const { size, send, onSent, children } = props
  const { isBusy, error, run } = useAction()
  const doubt = isUnanswered(error) ? props.ifUnanswered : undefined
  const { onClose } = doubt ?? props
  return (
    <Dialog
      open
      onOpenChange={onClose}
      size={size}
      title={title}
      description={description}
      onSubmit={() => run(async () => onSent(await send()))}
      isBusy={isBusy}
      footer={
        <>
          <Button disabled={isBusy} onClick={onClose}>
            {t(doubt ? common.close : common.cancel)}
          </Button>
          <Button type="submit" look="primary" disabled={isBusy || !canSubmit || doubt !== undefined}>
            {isBusy ? busyLabel : submitLabel}
          </Button>
        </>
      }
    >
      <div className="flex flex-col gap-4">
        {error && (
          <div ref={bringIntoView}>
            {doubt ? <Alert title={error.message}>{doubt.advice}</Alert> : <Alert>{error.message}</Alert>}
          </div>
        )}
        {children}
      </div>
    </Dialog>
  )
}

import { type ReactNode, useState } from 'react'
import { Alert } from './alert.tsx'
import { bringIntoView } from './bring-into-view.ts'
import { Button } from './button.tsx'
import { common } from './common-labels.ts'
import { Dialog } from './dialog.tsx'
import { isUnanswered } from './is-unanswered.ts'
import { useT } from './language.ts'
import { type Sent, sendAgain, sendOnce, unansweredAbout } from './send-once.ts'
import { useAction } from './use-action.ts'

/** A request that moves money or goods takes a key, and names what it is about, so that it is recorded once. */
type FormRequest<Result> =
  | { readonly about?: undefined; readonly send: () => Promise<Result> }
  | {
      /** Such as `customer payment ${id}`: no two matters may share it. */
      readonly about: string
      /** May be called again later, so its payload must be complete. */
      readonly send: (key: string) => Promise<Result>
    }

type FormDialogProps<Result> = FormRequest<Result> & {
  readonly title: string
  readonly description?: ReactNode
  readonly size?: 'medium' | 'large' | 'wide'
  readonly submitLabel: string
  /** The button's label while the request runs. */
  readonly busyLabel?: string
  readonly canSubmit?: boolean
  /** The form stays busy until this is done. */
  readonly onSent: (result: Result) => void | Promise<void>
  readonly onClose: () => void
  /** The fields. */
  readonly children: ReactNode
}

/** A form that sends one request. A refusal shows above the fields, which keep their entries. */
export function FormDialog<Result>(props: FormDialogProps<Result>) {
  const t = useT()
  const { title, description, submitLabel, busyLabel = t(common.saving), canSubmit = true } = props
  const { size, about, onSent, onClose, children } = props
  const { isBusy, error, run } = useAction()
  /** What had been recorded before the entries were changed. */
  const [earlier, setEarlier] = useState<{ readonly answer: Result }>()

  const submit = async () => {
    if (props.about === undefined) return onSent(await props.send())
    await show(await sendOnce(props.about, props.send))
  }
  const show = async ({ answer, isEarlier }: Sent<Result>) =>
    isEarlier ? setEarlier({ answer }) : onSent(answer)

  if (earlier) {
    const close = () => run(async () => onSent(earlier.answer))
    return <EarlierNotice title={title} isBusy={isBusy} onClose={close} />
  }
  const isWaiting = about !== undefined && !isBusy && unansweredAbout(about) !== undefined
  const isLost = isWaiting && isUnanswered(error)
  return (
    <Dialog
      open
      onOpenChange={onClose}
      size={size}
      title={title}
      description={description}
      onSubmit={() => run(submit)}
      isBusy={isBusy}
      footer={
        <>
          <Button disabled={isBusy} onClick={onClose}>
            {t(common.cancel)}
          </Button>
          <Button type="submit" look="primary" disabled={isBusy || !canSubmit}>
            {isBusy ? busyLabel : submitLabel}
          </Button>
        </>
      }
    >
      <div className="flex flex-col gap-4">
        {error && !isLost && (
          <div ref={bringIntoView}>
            <Alert>{error.message}</Alert>
          </div>
        )}
        {children}
        {/* last in the DOM, so that the form opens with the focus in its first field */}
        {isWaiting && (
          <div ref={bringIntoView} className="order-first">
            <Alert tone="warn">
              <p>{isLost ? error?.message : t(common.notYetAnswered)}</p>
              <Button
                size="small"
                className="mt-2 text-ink"
                onClick={() => run(async () => show(await sendAgain(about)))}
              >
                {t(common.sendAgain)}
              </Button>
            </Alert>
          </div>
        )}
      </div>
    </Dialog>
  )
}

interface EarlierNoticeProps {
  readonly title: string
  readonly isBusy: boolean
  readonly onClose: () => void
}

function EarlierNotice({ title, isBusy, onClose }: EarlierNoticeProps) {
  const t = useT()
  return (
    <Dialog
      open
      onOpenChange={onClose}
      title={title}
      isBusy={isBusy}
      footer={
        <Button look="primary" disabled={isBusy} onClick={onClose}>
          {t(common.close)}
        </Button>
      }
    >
      <Alert tone="warn">{t(common.recordedEarlier)}</Alert>
    </Dialog>
  )
}

import type { ReactNode } from 'react'
import { Alert } from './alert.tsx'
import { bringIntoView } from './bring-into-view.ts'
import { Button } from './button.tsx'
import { common } from './common-labels.ts'
import { Dialog } from './dialog.tsx'
import { useT } from './language.ts'
import { goToMissingField } from './missing-field.ts'

/** What every form says of itself. */
export interface FormTexts {
  readonly title: string
  readonly description?: ReactNode
  readonly size?: 'medium' | 'large' | 'wide'
  readonly submitLabel: string
  /** The button's label while the request runs. */
  readonly busyLabel?: ReactNode
  readonly canSubmit?: boolean
}

interface FormFrameProps extends FormTexts {
  readonly isBusy: boolean
  readonly notice?: ReactNode
  readonly isWarning?: boolean
  readonly closeLabel?: string
  /** Between the two that every form has. */
  readonly otherButton?: ReactNode
  readonly onSubmit: () => void
  readonly onClose: () => void
  readonly children: ReactNode
}

/** The window of a form: one notice, the fields and the buttons. */
export function FormFrame(props: FormFrameProps) {
  const t = useT()
  const { title, description, size, submitLabel, busyLabel = t(common.saving), canSubmit = true } = props
  const { isBusy, notice, isWarning, closeLabel = t(common.cancel), otherButton } = props
  const { onSubmit, onClose, children } = props
  return (
    <Dialog
      open
      onOpenChange={onClose}
      size={size}
      title={title}
      description={description}
      onSubmit={onSubmit}
      isBusy={isBusy}
      footer={
        <>
          <Button disabled={isBusy} onClick={onClose}>
            {closeLabel}
          </Button>
          {otherButton}
          {/* a form that opens with a third button has its fields locked */}
          <Button
            type="submit"
            look="primary"
            autoFocus={otherButton !== undefined}
            disabled={isBusy || !canSubmit}
          >
            {isBusy ? busyLabel : submitLabel}
          </Button>
        </>
      }
    >
      <div className="flex flex-col gap-4">
        {notice && (
          <div ref={isWarning ? bringIntoView : goToMissingField}>
            <Alert tone={isWarning ? 'warn' : 'bad'}>{notice}</Alert>
          </div>
        )}
        {children}
      </div>
    </Dialog>
  )
}

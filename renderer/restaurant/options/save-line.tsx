/*
 * Shows a form's submit button and, around it, the outcome of the last save. The status paragraph
 * stays mounted while its content comes and goes, so that screen readers announce the saved mark.
 * An error is added below the button and scrolled to through its ref. No state is held here: the
 * caller decides when either result goes.
 */
import { Check } from 'lucide-react'
import { Alert } from '#renderer/ui/alert.tsx'
import { bringIntoView } from '#renderer/ui/bring-into-view.ts'
import { Button } from '#renderer/ui/button.tsx'
import { useT } from '#renderer/ui/language.ts'
import { menuOptions } from './option-labels.ts'

interface SaveLineProps {
  readonly label: string
  readonly disabled: boolean
  readonly isSaved: boolean
  /**
   * An empty string shows no alert, just as undefined does.
   */
  readonly error: string | undefined
}

/** A form's submit button, with how the last save ended. */
export function SaveLine({ label, disabled, isSaved, error }: SaveLineProps) {
  const t = useT()
  return (
    <>
      <div className="flex items-center gap-3">
        <Button type="submit" look="primary" disabled={disabled}>
          {label}
        </Button>
        <p role="status" className="flex items-center gap-1.5 font-medium text-good">
          {isSaved && (
            <>
              <Check className="size-4.5" aria-hidden />
              {t(menuOptions.saved)}
            </>
          )}
        </p>
      </div>
      {/* under the button, which then stays where the thumb is */}
      {error && (
        <div ref={bringIntoView}>
          <Alert>{error}</Alert>
        </div>
      )}
    </>
  )
}

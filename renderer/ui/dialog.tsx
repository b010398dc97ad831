import { X } from 'lucide-react'
import { Dialog as Primitive } from 'radix-ui'
import { type FormEvent, type KeyboardEvent, type ReactNode, useLayoutEffect, useRef } from 'react'
import { classes } from './classes.ts'
import { common } from './common-labels.ts'
import { focusField, refusedField } from './field-focus.ts'
import { IconButton } from './icon-button.tsx'
import { useT } from './language.ts'
import { ScrollArea } from './scroll-area.tsx'
import { useReturnFocus } from './use-return-focus.ts'
import './dialog.css'

interface DialogProps {
  readonly open: boolean
  readonly onOpenChange: (open: boolean) => void
  readonly title: string
  readonly description?: ReactNode
  /** Makes the dialog a form, submitted by Enter or the submit button. */
  readonly onSubmit?: () => void
  /** Turns on the browser's native validation of required fields. */
  readonly checksFields?: boolean
  /** While busy, the dialog can't be closed. */
  readonly isBusy?: boolean
  /** "window" takes the window's whole height, whatever it holds. */
  readonly size?: keyof typeof SIZES
  /** A side panel at the inline end instead of a centred box. */
  readonly atSide?: boolean
  readonly footer?: ReactNode
  readonly children?: ReactNode
}

const SIZES = {
  medium: 'max-w-lg',
  large: 'max-w-3xl',
  wide: 'max-w-4xl',
  window: 'h-dvh max-w-6xl',
} as const

/** A press outside that comes so soon is the second half of the double click that opened the dialog. */
const DOUBLE_CLICK_MS = 500

/** The Enter that opened a dialog must not go on to submit it with what its fields propose. */
function ignoreHeldEnter(event: KeyboardEvent) {
  if (event.key !== 'Enter' || !event.repeat || event.target instanceof HTMLTextAreaElement) return
  event.preventDefault()
  event.stopPropagation()
}

export function Dialog({
  open,
  onOpenChange,
  title,
  description,
  onSubmit,
  checksFields,
  isBusy,
  size = 'medium',
  atSide,
  footer,
  children,
}: DialogProps) {
  const t = useT()
  const returnFocus = useReturnFocus(open)
  const openedAt = useRef(0)
  useLayoutEffect(() => {
    if (open) openedAt.current = performance.now()
  }, [open])
  const isDoubleClick = () => performance.now() < openedAt.current + DOUBLE_CLICK_MS
  const change = (next: boolean) => {
    if (!isBusy) onOpenChange(next)
  }
  const submit = (event: FormEvent<HTMLFormElement>) => {
    event.preventDefault()
    event.stopPropagation() // React bubbles the submit to any form around the dialog
    const refused = refusedField(event.currentTarget)
    if (refused) focusField(refused)
    else onSubmit?.()
  }
  const content = (
    <>
      {children && (
        <ScrollArea label={title} className="min-h-0 grow overflow-y-auto px-6 pb-5">
          {children}
        </ScrollArea>
      )}
      {footer && <div className="flex justify-end gap-2 border-t px-6 py-4">{footer}</div>}
    </>
  )
  return (
    <Primitive.Root open={open} onOpenChange={change}>
      <Primitive.Portal>
        <Primitive.Overlay
          className="dialog-veil fixed inset-0 z-40 bg-veil"
          onMouseDown={event => {
            if (isDoubleClick()) event.preventDefault() // the dialog keeps the focus
          }}
        />
        <Primitive.Content
          {...(description === undefined && { 'aria-describedby': undefined })}
          onOpenAutoFocus={event => {
            if (onSubmit || footer) return
            // a read-only dialog takes the focus itself, instead of its close button
            event.preventDefault()
            if (event.currentTarget instanceof HTMLElement) event.currentTarget.focus()
          }}
          onKeyDown={ignoreHeldEnter}
          onEscapeKeyDown={event => {
            // the open list of a search field is closed first
            if (event.target instanceof HTMLInputElement && event.target.ariaExpanded === 'true')
              event.preventDefault()
          }}
          onInteractOutside={event => {
            if (onSubmit || isDoubleClick()) event.preventDefault() // a click outside must not discard the form
          }}
          onCloseAutoFocus={event => {
            event.preventDefault()
            returnFocus()
          }}
          className={classes(
            'fixed z-40 flex flex-col bg-raised shadow-high outline-none',
            atSide
              ? 'dialog-side inset-y-0 inset-e-0 w-full max-w-xl border-s'
              : classes(
                  'dialog-box inset-x-4 top-1/2 mx-auto max-h-[calc(100dvh-2rem)] rounded-large',
                  SIZES[size],
                ),
          )}
        >
          <header className="ps-6 pe-14 pt-5 pb-4">
            <Primitive.Title className="text-large font-semibold wrap-anywhere">{title}</Primitive.Title>
            {description !== undefined && (
              <Primitive.Description className="mt-1 text-quiet">{description}</Primitive.Description>
            )}
          </header>
          {onSubmit ? (
            <form noValidate={!checksFields} onSubmit={submit} className="flex min-h-0 grow flex-col">
              {content}
            </form>
          ) : (
            content
          )}
          {/* last in the DOM, so that a form opens with the focus in its first field */}
          <div className="absolute inset-e-4 top-4">
            <Primitive.Close asChild>
              <IconButton label={t(common.close)} disabled={isBusy}>
                <X />
              </IconButton>
            </Primitive.Close>
          </div>
        </Primitive.Content>
      </Primitive.Portal>
    </Primitive.Root>
  )
}

import type { ReactNode } from 'react'
import { FormFrame, type FormTexts } from './form-frame.tsx'
import { KeyedForm, type KeyedRequest } from './keyed-form.tsx'
import { useAction } from './use-action.ts'

interface PlainRequest<Result> {
  readonly about?: undefined
  readonly send: () => Promise<Result>
}

interface FormEnds<Result> extends FormTexts {
  /** The form stays busy until this is done. */
  readonly onSent: (result: Result) => void | Promise<void>
  readonly onClose: () => void
  /** The fields. */
  readonly children: ReactNode
}

type FormProps<Result, Request> = FormEnds<Result> & Request

/** A form that sends one request. A refusal shows above the fields, which keep their entries. */
export const FormDialog = <Result,>(props: FormProps<Result, PlainRequest<Result> | KeyedRequest<Result>>) =>
  props.about === undefined ? <PlainForm {...props} /> : <KeyedForm {...props} />

function PlainForm<Result>({ send, onSent, ...props }: FormProps<Result, PlainRequest<Result>>) {
  const { isBusy, error, run } = useAction()
  return (
    <FormFrame
      {...props}
      isBusy={isBusy}
      notice={error?.message}
      onSubmit={() => run(async () => onSent(await send()))}
    />
  )
}

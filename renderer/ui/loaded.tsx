import { Fragment, type ReactNode } from 'react'
import { Button } from './button.tsx'
import { common } from './common-labels.ts'
import { useT } from './language.ts'
import { BusyLine, Reloading } from './loading.tsx'
import type { Requested } from './use-request.ts'

interface LoadedProps<Value> {
  readonly request: Requested<Value>
  /** Says what is being loaded. */
  readonly label: string
  readonly className?: string
  readonly children: (value: Value) => ReactNode
}

/** The last answer of a request, or what stands in its place until there is one. Its owner shows the error. */
export function Loaded<Value>({ request, label, className, children }: LoadedProps<Value>) {
  const t = useT()
  const { value, answered, isBusy, reload } = request
  if (value !== undefined)
    return (
      <Reloading isBusy={isBusy} label={label} className={className}>
        {/* the answer to another question begins at its top */}
        <Fragment key={answered}>{children(value)}</Fragment>
      </Reloading>
    )
  return (
    <div className={className}>
      {/* near the top: the middle can lie below a small window */}
      <div className="flex justify-center pt-16">
        {isBusy ? (
          <BusyLine className="late">{label}</BusyLine>
        ) : (
          <Button onClick={reload}>{t(common.retry)}</Button>
        )}
      </div>
    </div>
  )
}

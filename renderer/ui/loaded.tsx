import { Fragment, type ReactNode } from 'react'
import { Button } from './button.tsx'
import { common } from './common-labels.ts'
import { useT } from './language.ts'
import { BusyLine, Reloading } from './loading.tsx'
import type { Requested } from './use-request.ts'

interface LoadedProps<Value> {
  readonly request: Requested<Value>
  /** The loading message. */
  readonly label: string
  readonly className?: string
  readonly children: (value: Value) => ReactNode
}

/**
 * Renders a request's latest result; until there is one, a spinner or a retry button. The caller shows the
 * error.
 */
export function Loaded<Value>({ request, label, className, children }: LoadedProps<Value>) {
  const t = useT()
  const { value, answered, isBusy, reload } = request
  if (value !== undefined)
    return (
      <Reloading isBusy={isBusy} label={label} className={className}>
        {/* remount for new parameters, which resets the scroll position */}
        <Fragment key={answered}>{children(value)}</Fragment>
      </Reloading>
    )
  return (
    <div className={className}>
      {/* near the top: in a small window the middle can be below the fold */}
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

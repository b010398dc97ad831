/*
 * A button that repeats a request, of which it needs just `isBusy` and `reload`; while the request
 * runs, the icon spins and the button is disabled against a second press.
 */
import { RefreshCw } from 'lucide-react'
import { Button } from './button.tsx'
import { common } from './common-labels.ts'
import { useT } from './language.ts'
import type { Requested } from './use-request.ts'

interface RefreshButtonProps {
  readonly request: Pick<Requested<unknown>, 'isBusy' | 'reload'>
  readonly size?: 'medium' | 'large'
}

export function RefreshButton({ request: { isBusy, reload }, size }: RefreshButtonProps) {
  const t = useT()
  return (
    <Button size={size} disabled={isBusy} onClick={reload}>
      <RefreshCw className={isBusy ? 'animate-spin' : ''} />
      {t(common.refresh)}
    </Button>
  )
}

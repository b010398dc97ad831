import { RefreshCw } from 'lucide-react'
import { Button } from './button.tsx'
import { common } from './common-labels.ts'
import { useT } from './language.ts'
import type { Requested } from './use-request.ts'

interface RefreshButtonProps {
  readonly request: Pick<Requested<unknown>, 'isBusy' | 'reload'>
}

export function RefreshButton({ request: { isBusy, reload } }: RefreshButtonProps) {
  const t = useT()
  return (
    <Button disabled={isBusy} onClick={reload}>
      <RefreshCw className={isBusy ? 'animate-spin' : ''} />
      {t(common.refresh)}
    </Button>
  )
}

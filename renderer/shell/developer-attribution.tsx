import { ipcClient } from '#bridge/ipc-client.ts'
import { useRequest } from '#renderer/ui/use-request.ts'

export const APP_NAME = 'KOLVENPOS'

interface DeveloperAttributionProps {
  readonly compact?: boolean
}

/** What runs here: the name and, once known, the version. */
export function DeveloperAttribution({ compact = false }: DeveloperAttributionProps) {
  const { value: version } = useRequest(ipcClient.getAppVersion, [])
  return (
    <p
      dir="ltr"
      className={compact ? 'font-mono text-tiny text-quiet' : 'text-center text-small font-medium text-quiet'}
    >
      {version ? `${APP_NAME} · v${version}` : APP_NAME}
    </p>
  )
}

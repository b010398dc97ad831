/*
 * Shows the product name with its version. Until the version arrives over the bridge, the name
 * stands alone.
 */
import { ipcClient } from '#bridge/ipc-client.ts'
import { useRequest } from '#renderer/ui/use-request.ts'

/**
 * BrandMark uses it too, as the logo's alternative text.
 */
export const APP_NAME = 'KOLVENPOS'

interface DeveloperAttributionProps {
  readonly compact?: boolean
}

/** The product name and, once loaded, its version. */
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

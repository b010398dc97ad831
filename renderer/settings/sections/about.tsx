/*
 * Shows the product name, the version and the state of the local database. The version comes in
 * from the page, while the database status is requested when the panel appears.
 */
import { ipcClient } from '#bridge/ipc-client.ts'
import { APP_NAME, DeveloperAttribution } from '#renderer/shell/developer-attribution.tsx'
import { Fact } from '#renderer/ui/fact.tsx'
import { useT } from '#renderer/ui/language.ts'
import { OwnDirection } from '#renderer/ui/own-direction.tsx'
import { Card } from '#renderer/ui/page.tsx'
import { useRequest } from '#renderer/ui/use-request.ts'
import { settings } from '../section-labels.ts'
import type { PanelProps } from '../section-props.ts'

export function About({ version }: PanelProps) {
  const t = useT()
  // Undefined until the answer arrives, and the rest of the card does not wait for it: the path
  // shows an ellipsis and the message stays empty. The path is set left to right, so that its
  // parts keep their order in an Arabic layout.
  const { value: database } = useRequest(ipcClient.getDatabaseStatus, [])
  return (
    <Card className="mx-auto w-full max-w-lg p-5">
      <DeveloperAttribution />
      <dl className="mt-4 flex flex-col gap-4 border-t pt-4">
        <Fact label={t(settings.productName)}>{APP_NAME}</Fact>
        <Fact label="Version">
          <bdi dir="ltr" className="font-mono">
            v{version}
          </bdi>
        </Fact>
        <Fact label={t(settings.localDatabase)}>
          <bdi dir="ltr" className="font-mono">
            {database?.pathLabel ?? '…'}
          </bdi>
          <p className="text-small text-quiet">
            <OwnDirection>{database?.message}</OwnDirection>
          </p>
        </Fact>
      </dl>
      <p className="mt-4 border-t pt-4 text-small text-quiet">{t(settings.offlineArchitecture)}</p>
    </Card>
  )
}

/*
 * Shows the address of the shop's workspace once there is one, and otherwise the offer to move
 * there. In a browser the address is taken from the page itself, elsewhere it is asked for over
 * IPC. Only a user with settings.manage gets the button; others read that a manager is needed. The
 * texts are plain strings inside an ArabicBlock, so they don't go through useT.
 */
import { ipcClient } from '#bridge/ipc-client.ts'
import { isWebClient } from '#bridge/is-web-client.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import type { CloudWorkspaceInfo } from '#contract/remote.ts'
import { usePermissions } from '#renderer/access/use-permissions.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { ArabicBlock } from '#renderer/ui/arabic-block.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { Card } from '#renderer/ui/page.tsx'
import { useAction } from '#renderer/ui/use-action.ts'
import { useRequest } from '#renderer/ui/use-request.ts'
import { workspace as texts } from './workspace-labels.ts'
import { WorkspaceLink } from './workspace-link.tsx'

interface CloudWorkspacePanelProps {
  readonly actor: AuthenticatedUser
}

/** The shop's address on the hosting, or the offer to move there. */
export function CloudWorkspacePanel({ actor }: CloudWorkspacePanelProps) {
  const { may } = usePermissions(actor)
  // The function is a const further down the module. That works because the component first runs
  // after the whole module has been evaluated.
  const info = useRequest(readInfo, [])
  const { isBusy, error, run } = useAction()
  // Without a value these defaults lead to the branch with the offer. A url that isn't empty
  // always wins over pending, since the button isn't drawn beside an address.
  const { pending = false, url = null } = info.value ?? {}
  const move = () =>
    run(async () => {
      await ipcClient.cloudWorkspace.migrate()
      // Fetches the new pending and url, without which the card would go on showing the offer. It
      // is inside run, so the button stays disabled until the answer is there.
      await info.reload()
    })
  return (
    <ArabicBlock>
      <Card className="flex flex-col gap-3 p-5">
        <h3 className="font-semibold">{texts.title}</h3>
        {isWebClient && <p className="text-quiet">{texts.inBrowser}</p>}
        {url ? (
          <>
            <p className="text-quiet">{texts.address}</p>
            <WorkspaceLink address={url} />
          </>
        ) : (
          <>
            <p className="text-quiet">{texts.offer}</p>
            <p className="text-small text-quiet">{texts.afterwards}</p>
            {may('settings.manage') ? (
              <Button className="self-start" disabled={isBusy || pending} onClick={move}>
                {moveLabel(pending, isBusy)}
              </Button>
            ) : (
              <p className="font-medium">{texts.managerOnly}</p>
            )}
          </>
        )}
        {error && <Alert>{error.message}</Alert>}
      </Card>
    </ArabicBlock>
  )
}

/** A browser's page is the workspace itself. */
const readInfo = async (): Promise<CloudWorkspaceInfo> =>
  isWebClient
    ? { pending: false, url: location.origin + location.pathname }
    : await ipcClient.cloudWorkspace.info()

/**
 * Pending goes first: while a move is pending its text stands, even if isBusy is true as well.
 * With both false the label is the plain offer to move.
 */
function moveLabel(isPending: boolean, isBusy: boolean): string {
  if (isPending) return texts.pending
  return isBusy ? texts.preparing : texts.move
}

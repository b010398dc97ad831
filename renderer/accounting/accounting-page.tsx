/*
 * Asks whether the books have been started and shows either the books or the setup form. While
 * there is no answer the page keeps its header and refresh button, and `Loaded` stands in for the
 * form.
 */
import { ipcClient } from '#bridge/ipc-client.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import { usePermissions } from '#renderer/access/use-permissions.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { useDirection, useT } from '#renderer/ui/language.ts'
import { Loaded } from '#renderer/ui/loaded.tsx'
import { Page, PageHeader } from '#renderer/ui/page.tsx'
import { RefreshButton } from '#renderer/ui/refresh-button.tsx'
import { useRequest } from '#renderer/ui/use-request.ts'
import { accounting } from './accounting-labels.ts'
import { BooksPage } from './books-page.tsx'
import { SetupForm } from './setup-form.tsx'

/** The books; or, until they are started, the form that starts them. */
export function AccountingPage({ actor }: { readonly actor: AuthenticatedUser }) {
  const t = useT()
  const { may } = usePermissions(actor)
  // The hooks all run before the early return below, as React needs the same hooks in each render.
  const status = useRequest(() => ipcClient.accounting.status(), [useDirection()])
  // The form gets `reload` for this line: once a new answer says enabled, the books replace the
  // setup page without any navigation.
  if (status.value?.enabled) return <BooksPage actor={actor} startedAt={status.value.cutoverAt} />
  return (
    <Page>
      <PageHeader title={t(accounting.title)} description={t(accounting.description)}>
        <RefreshButton request={status} />
      </PageHeader>
      {status.error && <Alert>{status.error}</Alert>}
      <Loaded request={status} label={t(common.loading)} className="grow">
        {() => <SetupForm canManage={may('accounting.manage')} reload={status.reload} />}
      </Loaded>
    </Page>
  )
}

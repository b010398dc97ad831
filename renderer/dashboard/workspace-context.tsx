/*
 * Shows who is signed in, the branch, the shift and the state of the system as four facts at the
 * foot of the dashboard. User, database and version come in as props, while branch and shift are
 * read from the shell store, so a change there shows without the parent's help.
 */
import { builtInName } from '#common/built-in-names.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import type { DatabaseStatus } from '#contract/runtime.ts'
import { useShellStore } from '#renderer/shell/shell-store.ts'
import { Fact } from '#renderer/ui/fact.tsx'
import { useT } from '#renderer/ui/language.ts'
import { dashboard } from './dashboard-labels.ts'

interface WorkspaceContextProps {
  readonly user: AuthenticatedUser
  /**
   * Its `state` is used as a key into the dashboard labels, so a new state needs a label of the
   * same name.
   */
  readonly database: DatabaseStatus
  readonly version: string
}

export function WorkspaceContext({ user, database, version }: WorkspaceContextProps) {
  const t = useT()
  // Branch and shift are selected one by one, so that changes to other parts of the store don't
  // render this again.
  const branch = useShellStore(state => state.branch)
  const shift = useShellStore(state => state.shift)
  return (
    <section className="flex flex-col gap-3 border-t pt-5">
      <h2 className="text-small font-medium text-quiet">{t(dashboard.workspaceContext)}</h2>
      <dl className="grid grid-cols-2 gap-3 lg:grid-cols-4 *:rounded-medium *:border *:px-4 *:py-2.5">
        <Fact label={t(dashboard.signedInAs)}>
          <bdi>{user.displayName}</bdi>
        </Fact>
        <Fact label={t(dashboard.branch)}>
          <bdi>{builtInName(branch.name, t)}</bdi>
        </Fact>
        <Fact label={t(dashboard.shift)}>{shift.label}</Fact>
        <Fact label={t(dashboard.system)}>
          <bdi>v{version}</bdi> · {t(dashboard[database.state])}
        </Fact>
      </dl>
    </section>
  )
}

/*
 * Shows two independent requests, so one line can report a failure while the other already has its
 * value.
 */
import './tokens.css'
import './status-page.css'
import { ipcClient } from '#bridge/ipc-client.ts'
import { type Answer, useRequest } from './use-request.ts'

/** All there is to see until the workspace is built: what runs, and whether its database answers. */
export function StatusPage() {
  const version = useRequest(ipcClient.getAppVersion)
  // Once this has been answered, `data-state` carries the database's own state; until then, or
  // after a failure, that of the request.
  const database = useRequest(ipcClient.getDatabaseStatus)
  return (
    <main className="status">
      <h1>KOLVENPOS</h1>
      <dl aria-live="polite">
        <dt>الإصدار · Version</dt>
        <dd>{textOf(version, value => value)}</dd>
        <dt>قاعدة البيانات · Database</dt>
        <dd data-state={database.state === 'ready' ? database.value.state : database.state}>
          {textOf(database, value => value.message)}
        </dd>
      </dl>
    </main>
  )
}

/**
 * Covers every state without a default branch, so the compiler reports a new state that has no
 * text.
 */
function textOf<Value>(answer: Answer<Value>, text: (value: Value) => string): string {
  switch (answer.state) {
    case 'loading':
      return '…'
    case 'failed':
      return answer.message
    case 'ready':
      return text(answer.value)
  }
}

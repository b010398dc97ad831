/*
 * Takes a fresh database through first sign-in, session restore, a refused request and a disabled
 * account, all from inside the page. flow does the steps and returns plain values;
 * runPhase1SmokeTest compares them and adds the security check. The order matters: one user signs
 * out before another signs in, and the cashier must exist before it can be refused and then
 * disabled.
 */
import type { DesktopApi } from '#contract/desktop-api.ts'
import type { HostWindow } from '#host/desktop-host.ts'
import { PHASE_1_ACCOUNTS } from './accounts.ts'
import { checkSecurity, executeRenderer } from './in-page.ts'

/** Creates the first administrator and a cashier, and checks their permissions. */
export async function runPhase1SmokeTest(window: HostWindow) {
  const result = await executeRenderer(window, flow, PHASE_1_ACCOUNTS)
  const { bootstrap, cashierDenied, disabledLogin, auditRecords } = result
  if (
    bootstrap !== PHASE_1_ACCOUNTS.administrator.username ||
    !cashierDenied ||
    !disabledLogin ||
    auditRecords < 5
  )
    throw new Error('Phase 1 smoke flow assertions failed')
  return {
    phase: 1,
    bootstrap,
    persistedRestore: result.persistedRestore,
    cashierDenied,
    disabledLogin,
    auditRecords,
    ...(await checkSecurity(window)),
  }
}

/**
 * Sent to the page as source text, which is why its helpers stand inside it and the accounts
 * arrive as input.
 */
async function flow(api: DesktopApi, { administrator, cashier, wrongPassword }: typeof PHASE_1_ACCOUNTS) {
  // Passes only if the operation fails with an error whose message is JSON with the expected code,
  // such as {"code":"AUTH_DISABLED"}. Anything else throws, so a caller that receives true needs
  // no further test.
  const expectFailure = async (code: string, operation: () => Promise<unknown>): Promise<true> => {
    let text: string
    try {
      await operation()
      text = ''
    } catch (failure) {
      text = failure instanceof Error ? failure.message : String(failure)
    }
    // Thrown after the try block, because inside it the catch would take this error for the
    // operation's own failure.
    if (!text) throw new Error(`Expected ${code} but operation succeeded`)
    let received: unknown
    try {
      received = JSON.parse(text).code
    } catch {
      throw new Error(`Unexpected non-typed error: ${text}`)
    }
    if (received !== code) throw new Error(`Expected ${code} but received ${received}`)
    return true
  }
  const signIn = ({ username, password }: { username: string; password: string }) =>
    api.auth.login({ username, password })
  const everyone = { search: '', status: 'all', page: 1, pageSize: 25 } as const

  if (!(await api.auth.getBootstrapStatus()).required) throw new Error('Phase 1 smoke database was not fresh')
  const created = await api.auth.bootstrap({ ...administrator, confirmPassword: administrator.password })
  await api.auth.logout()
  await expectFailure('AUTH_INVALID_CREDENTIALS', () => signIn({ ...administrator, password: wrongPassword }))
  const signedIn = await signIn(administrator)
  const restored = await api.auth.restore()
  // A session that wasn't restored fails here too, since undefined doesn't equal the id.
  if (restored?.id !== signedIn.id) throw new Error('Persisted session restore failed')

  const role = (await api.roles.list()).find(({ key }) => key === 'cashier')
  if (!role) throw new Error('Cashier role was not seeded')
  await api.users.create({ ...cashier, roleIds: [role.id] })
  await api.auth.logout()
  await signIn(cashier)
  const cashierDenied = await expectFailure('AUTH_FORBIDDEN', () => api.users.list(everyone))
  await api.auth.logout()

  await signIn(administrator)
  const found = (await api.users.list({ ...everyone, search: 'cashier' })).items[0]
  if (!found) throw new Error('The created cashier is not listed')
  await api.users.disable(found.id)
  await api.auth.logout()
  const disabledLogin = await expectFailure('AUTH_DISABLED', () => signIn(cashier))

  // The refused login has left nobody signed in, and the audit list is read as the administrator.
  await signIn(administrator)
  return {
    bootstrap: created.username,
    persistedRestore: restored.id === signedIn.id,
    cashierDenied,
    disabledLogin,
    auditRecords: (await api.audit.list({ page: 1, pageSize: 100 })).total,
  }
}

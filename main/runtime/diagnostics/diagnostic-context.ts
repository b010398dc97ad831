import { AsyncLocalStorage } from 'node:async_hooks'

/** Which request the entries belong to. The actor is filled in once known, for all later entries. */
export interface DiagnosticContext {
  requestId: string
  operation: string
  actorId: string | null
  source: 'desktop' | 'cloud'
}

const current = new AsyncLocalStorage<DiagnosticContext>()
const outside: Partial<DiagnosticContext> = Object.freeze({})

export const withDiagnosticContext = <Result>(context: DiagnosticContext, operation: () => Result): Result =>
  current.run(context, operation)

/** Empty outside of a request. */
export const currentDiagnosticContext = (): Partial<DiagnosticContext> => current.getStore() ?? outside

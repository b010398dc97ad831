import { HostFailure } from '../desktop-host.ts'

/** For a step of the browser: what the user can't know or change is only the cause. */
export function notLaidOut(cause: unknown): never {
  throw cause instanceof HostFailure ? cause : new HostFailure({ code: 'notLaidOut' }, cause)
}

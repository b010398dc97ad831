import type { HostWindow } from '#host/desktop-host.ts'

/** Runs a function in the window's page. It takes its text there, so it can't use anything around it. */
export const executeRenderer = <Input, Result>(
  window: HostWindow,
  flow: (input: Input) => Promise<Result>,
  input: Input,
): Promise<Result> =>
  // what the flow gives back crosses as plain data
  window.evaluate(`(${flow})(${JSON.stringify(input)})`) as Promise<Result>

export interface SecurityProbe {
  readonly contextIsolation: boolean
  readonly hostRuntimeInPage: boolean
}

export function assertSecure(probe: SecurityProbe): void {
  if (!probe.contextIsolation || probe.hostRuntimeInPage)
    throw new Error("The window's security preferences are not configured securely")
}

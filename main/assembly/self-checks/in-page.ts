import type { DesktopApi } from '#contract/desktop-api.ts'
import type { HostWindow } from '#host/desktop-host.ts'

export type Check = (holds: unknown, message: string) => asserts holds

const check: Check = (holds, message) => {
  if (!holds) throw new Error(message)
}

/**
 * Runs a function in the window's page and passes it the desktop API and `check`. The function is sent as source
 * text, so it can't use variables from outside itself.
 */
export const executeRenderer = <Input, Result>(
  window: HostWindow,
  flow: (api: DesktopApi, input: Input, check: Check) => Promise<Result>,
  input: Input,
): Promise<Result> =>
  // the flow's result is serialised, so it must be plain data
  window.evaluate(`(async () => {
    if (!globalThis.desktopApi) throw new Error('Secure desktop API was not exposed')
    return (${flow})(desktopApi, ${JSON.stringify(input)}, ${check})
  })()`) as Promise<Result>

/** Throws if the page isn't isolated or can reach Node; otherwise returns the fields that a self-check prints. */
export async function checkSecurity(window: HostWindow) {
  const { isIsolated, hasHostRuntime } = await executeRenderer(
    window,
    async api => ({
      isIsolated: api.security.contextIsolation,
      hasHostRuntime: 'require' in globalThis || 'process' in globalThis,
    }),
    undefined,
  )
  if (!isIsolated || hasHostRuntime)
    throw new Error("The window's security preferences are not configured securely")
  return { secureContextIsolation: true, hostRuntimeInPage: false }
}

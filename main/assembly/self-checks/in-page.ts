import type { DesktopApi } from '#contract/desktop-api.ts'
import type { HostWindow } from '#host/desktop-host.ts'

/**
 * Runs a function in the window's page, with the desktop API in its hands. It takes its text there, so it
 * can't use anything around it.
 */
export const executeRenderer = <Input, Result>(
  window: HostWindow,
  flow: (api: DesktopApi, input: Input) => Promise<Result>,
  input: Input,
): Promise<Result> =>
  // what the flow gives back crosses as plain data
  window.evaluate(`(async () => {
    if (!globalThis.desktopApi) throw new Error('Secure desktop API was not exposed')
    return (${flow})(desktopApi, ${JSON.stringify(input)})
  })()`) as Promise<Result>

/** Fails where the page could reach the machine; else gives what a check prints of it. */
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

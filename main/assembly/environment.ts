import type { AppRuntimeInfo } from '#contract/runtime.ts'

export type RunMode = AppRuntimeInfo['environment']
const RUN_MODES: readonly string[] = ['development', 'test', 'production'] satisfies RunMode[]

/** An installed build always runs as production; any other as `APP_ENV` says. */
export function readEnvironment(
  installed: boolean,
  environment: Readonly<Record<string, string | undefined>> = process.env,
): RunMode {
  const mode = installed ? 'production' : (environment.APP_ENV ?? 'development')
  if (!RUN_MODES.includes(mode))
    throw new Error(`APP_ENV is "${mode}", but has to be one of ${RUN_MODES.join(', ')}`)
  return mode as RunMode
}

/** Where exports are written without a dialog. An installed build always asks. */
export const exportTestFolder = (installed: boolean): string | undefined =>
  (!installed && process.env.KOLVENPOS_EXPORT_TEST_DIR) || undefined

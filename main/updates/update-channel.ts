/*
 * Takes the manifest address from the environment; a missing or blank one becomes null and
 * switches `autoCheckEnabled` off.
 */
import type { UpdateChannelConfig } from '#contract/runtime.ts'

export function resolveUpdateChannelConfig(
  environment: Readonly<Record<string, string | undefined>> = process.env,
): UpdateChannelConfig {
  const manifestUrl = environment.GANTRIX_STORE_UPDATE_MANIFEST_URL?.trim() || null
  return { channel: 'stable', manifestUrl, autoCheckEnabled: manifestUrl !== null }
}

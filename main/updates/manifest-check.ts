/*
 * Compares the running version with the one a published manifest names. The address comes from the
 * channel configuration; the manifest is fetched under limits of time and length, parsed and held
 * against its schema. Whatever throws on that path ends in the one catch and becomes an
 * 'unavailable' result with the reason as its message.
 */
import {
  type UpdateChannelConfig,
  type UpdateCheckResult,
  type UpdateManifest,
  updateManifestSchema,
} from '#contract/runtime.ts'
import { exchange, isoNow } from '#main/runtime/index.ts'
import { compareVersions } from './versions.ts'

const UPDATE_CHECK_TIMEOUT_MS = 8000
const MAX_MANIFEST_LENGTH = 100_000

/** Asks the optional manifest whether there is a newer version. Never fails: a result says why it knows nothing. */
export async function checkForUpdates(
  currentVersion: string,
  { manifestUrl }: UpdateChannelConfig,
): Promise<UpdateCheckResult> {
  // Taken before the request, so every outcome carries the time at which the check began.
  const checkedAt = isoNow()
  const unavailable = (message: string): UpdateCheckResult => ({
    status: 'unavailable',
    currentVersion,
    latestVersion: null,
    releaseNotes: null,
    downloadUrl: null,
    mandatory: false,
    checkedAt,
    message,
  })
  if (!manifestUrl) return unavailable('Automatic updates are not configured for this installation.')
  try {
    const { version, releaseNotes = null, downloadUrl, mandatory = false } = await fetchManifest(manifestUrl)
    // Anything but 1 counts as up to date, so a running version ahead of the manifest is offered
    // no download.
    const isNewer = compareVersions(version, currentVersion) === 1
    return {
      status: isNewer ? 'update-available' : 'up-to-date',
      currentVersion,
      latestVersion: version,
      releaseNotes,
      downloadUrl: isNewer ? downloadUrl : null,
      mandatory: isNewer && mandatory,
      checkedAt,
      message: isNewer ? `Version ${version} is available.` : 'You are running the latest published version.',
    }
  } catch (failure) {
    // Something thrown that is no Error, or an Error with an empty message, gets the general text.
    return unavailable((failure instanceof Error && failure.message) || 'Update check failed.')
  }
}

async function fetchManifest(address: string): Promise<UpdateManifest> {
  const { ok, status, text } = await exchange(address, {
    headers: { Accept: 'application/json' },
    timeoutMs: UPDATE_CHECK_TIMEOUT_MS,
    longestAnswer: MAX_MANIFEST_LENGTH,
  })
  if (!ok) throw new Error(`Update manifest request failed with status ${status}`)
  return updateManifestSchema.parse(JSON.parse(text))
}

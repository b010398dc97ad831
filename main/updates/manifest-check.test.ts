/*
 * Runs the manifest check against a loopback server, so that the request, the parsing and the
 * comparison are all exercised together. Each server test opens its own server, waits until it
 * listens and passes its address through the real channel configuration. The faults are set on the
 * server before the check, which must still resolve with a result and not reject.
 */
import { expect, test } from 'vitest'
import { type ReceivedRequest, TestServer } from '#main/testing/loopback/test-server.ts'
import { checkForUpdates } from './manifest-check.ts'
import { resolveUpdateChannelConfig } from './update-channel.ts'

const MANIFEST = {
  version: '1.1.0',
  releaseDate: '2027-02-01T00:00:00Z',
  downloadUrl: 'https://shop.example/new',
  releaseNotes: 'Faster',
  mandatory: true,
}

class ManifestServer extends TestServer {
  protected receive = (request: ReceivedRequest) => request
  protected answer = () => ({ status: 200, body: MANIFEST })
}

const channelAt = (address: string) =>
  resolveUpdateChannelConfig({ GANTRIX_STORE_UPDATE_MANIFEST_URL: address })

test('the manifest tells whether there is a newer version', async () => {
  await using server = new ManifestServer()
  await server.listening
  // The spaces around the address show that the configuration trims it before use.
  const channel = channelAt(` ${server.url} `)
  expect(await checkForUpdates('1.0.0', channel)).toMatchObject({
    status: 'update-available',
    latestVersion: '1.1.0',
    releaseNotes: 'Faster',
    downloadUrl: 'https://shop.example/new',
    mandatory: true,
    message: 'Version 1.1.0 is available.',
  })
  // The manifest still says `mandatory: true` and names a download, yet neither may reach a user
  // who already runs 1.1.0.
  expect(await checkForUpdates('1.1.0', channel)).toMatchObject({
    status: 'up-to-date',
    latestVersion: '1.1.0',
    releaseNotes: 'Faster',
    downloadUrl: null,
    mandatory: false,
    message: 'You are running the latest published version.',
  })
})

// Each row pairs a fault with a part of the expected message. The third row has a date with an
// offset of +03:00, which the schema refuses. The empty text of the last row matches any message,
// so a hang-up is judged by its status alone.
test.each([
  [{ kind: 'answer', status: 404 }, 'Update manifest request failed with status 404'],
  [{ kind: 'rubbish', content: '<html>' }, 'JSON'],
  [
    { kind: 'answer', status: 200, body: { ...MANIFEST, releaseDate: '2027-02-01T00:00:00+03:00' } },
    'releaseDate',
  ],
  [{ kind: 'hang-up' }, ''],
] as const)('without a sound manifest (%j) the check says why it knows nothing', async (fault, reason) => {
  await using server = new ManifestServer()
  await server.listening
  server.misbehave(fault)
  const result = await checkForUpdates('1.0.0', channelAt(server.url))
  expect(result).toMatchObject({ status: 'unavailable', latestVersion: null, mandatory: false })
  expect(result.message).toContain(reason)
})

test('without an address no check is made', async () => {
  const channel = channelAt('  ')
  expect(channel).toEqual({ channel: 'stable', manifestUrl: null, autoCheckEnabled: false })
  expect(await checkForUpdates('1.0.0', channel)).toMatchObject({
    status: 'unavailable',
    message: 'Automatic updates are not configured for this installation.',
  })
})

/*
 * Builds the handlers through which the screens read the open track and choose another. A choice
 * goes to one TrackChange and needs the settings.manage permission.
 */
import { type Handler, handler } from '#main/runtime/index.ts'
import { TrackChange, type TrackedApplication } from './track-change.ts'

export function trackHandlers(application: TrackedApplication, deviceDatabase: string): readonly Handler[] {
  const change = new TrackChange(application, deviceDatabase)
  return [
    // the screens ask before anybody has signed in
    handler('settings:get-track', 'none', () => ({ track: application.openTrack ?? null })),
    handler('settings:set-track', 'settings.manage', input => change.set(input)),
  ]
}

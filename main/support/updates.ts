import type { UpdateState } from '#contract/runtime.ts'

// This build has no updater. One that comes answers here, for the screens and the report alike.

export const getUpdateState = (): UpdateState => ({
  status: 'idle',
  version: null,
  percent: null,
  checkedAt: null,
})

/** Says whether a downloaded update is being installed. */
export const installUpdate = (): boolean => false

export const updateStatusText = (): string => 'not configured'

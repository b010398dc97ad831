import type { UpdateState } from '#contract/runtime.ts'

// This build has no updater. A future one plugs in here, for both the screens and the support report.

export const getUpdateState = (): UpdateState => ({
  status: 'idle',
  version: null,
  percent: null,
  checkedAt: null,
})

/** Says whether a downloaded update is being installed. */
export const installUpdate = (): boolean => false

export const updateStatusText = (): string => 'not configured'

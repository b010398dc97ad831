import { renameSync } from 'node:fs'
import { nowMs } from '../time/clock.ts'

/** Makes room for a new file where the old one is of no use, and lets support look at the old one. */
export const keepAside = (path: string): void => renameSync(path, `${path}.unusable-${nowMs()}`)

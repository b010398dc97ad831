/*
 * Only Linux is checked, where either variable must be non-empty; other platforms count as having
 * a display.
 */
import type { System } from './system.ts'

export const hasDisplay = ({ platform, environment }: System): boolean =>
  platform !== 'linux' || Boolean(environment.DISPLAY || environment.WAYLAND_DISPLAY)

/*
 * Checks that a `-smoke-test` run exits with code 1 when its window closes: `loaded` never
 * settles, so only the close listener, called as soon as it is registered, can decide the outcome.
 */
import { expect, test, vi } from 'vitest'
import type { HostWindow } from '#host/desktop-host.ts'
import type { Application } from '../application.ts'
import { startSelfChecks } from './index.ts'

test('a check whose window is closed has failed', () => {
  vi.spyOn(process, 'argv', 'get').mockReturnValue(['--phase0-smoke-test'])
  const exit = vi.fn()
  const window: Partial<HostWindow> = { loaded: new Promise(() => {}), onClosed: listener => listener() }
  startSelfChecks({ host: { installed: false, exit } } as unknown as Application, window as HostWindow)
  expect(exit).toHaveBeenCalledExactlyOnceWith(1)
})

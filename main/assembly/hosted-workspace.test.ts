/*
 * Checks that a browser which can't be reached is passed on to the caller, and not shown to the
 * user as a failed move to the hosting.
 */
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test, vi } from 'vitest'
import { BrowserUnreachable } from '#host/desktop-host.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import type { Application } from './application.ts'
import { openHostedWorkspace } from './hosted-workspace.ts'

// Vitest lifts this above the imports, so the modules under test already load with the changed
// domain, to which the saved address below belongs.
vi.mock(import('#common/deployment.ts'), async original => ({
  ...(await original()),
  TENANTS_PARENT_DOMAIN: 'shops.example',
}))

test('a browser that takes no commands is no failure of the hosting', async () => {
  const userData = temporaryFolder()
  // A saved address means that the shop has moved already, which leads straight to opening its
  // window.
  writeFileSync(join(userData, 'cloud-workspace.json'), '{"url":"https://shop.shops.example"}')
  const showError = vi.fn(async () => {})
  const openWebWindow = () => Promise.reject(new BrowserUnreachable('forbidden'))
  const host = { folders: { userData }, openWebWindow, showError, quit: vi.fn() }
  const application = { host, readDeviceKey: () => undefined } as unknown as Application
  await expect(openHostedWorkspace(application)).rejects.toThrow(BrowserUnreachable)
  expect(showError).not.toHaveBeenCalled()
})

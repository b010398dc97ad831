/*
 * Checks the window of a hosted shop against a fake host whose functions are mocks, so that what
 * was asked of the system can be read back. One test covers addresses and links, the other a
 * workspace that can't be loaded.
 */
import { expect, test, vi } from 'vitest'
import type { WebWindow, WebWindowOptions } from '#host/desktop-host.ts'
import { openCloudDesktop } from './cloud-desktop.ts'

// Vitest hoists this above the imports, so the code under test already sees these values.
vi.mock(import('#common/deployment.ts'), async original => ({
  ...(await original()),
  TENANTS_PARENT_DOMAIN: 'shops.example',
  SITE_LINKS: { contact: '', download: '', privacy: 'https://pages.example/privacy' },
}))

function testHost(load: WebWindow['load'] = async () => {}) {
  return {
    openWebWindow: vi.fn(async (_: WebWindowOptions) => ({ load }) as WebWindow),
    openInBrowser: vi.fn(async (_: string) => true),
    showError: vi.fn(async (_title: string, _text: string) => {}),
    quit: vi.fn(),
  }
}

test('of all links out of the workspace, only the privacy policy opens', async () => {
  const host = testHost()
  await expect(openCloudDesktop(host, 'https://elsewhere.example/')).rejects.toThrow(
    'HTTPS workspace address',
  )
  expect(host.openWebWindow).not.toHaveBeenCalled()

  await openCloudDesktop(host, 'https://shop.shops.example')
  const [options] = host.openWebWindow.mock.calls[0] ?? []
  expect(options).toMatchObject({ origin: 'https://shop.shops.example', title: 'KOLVENPOS — سحابي' })
  // The second is the privacy policy; the third shares its host but not its path, and the whole
  // address must match.
  for (const page of [
    'https://elsewhere.example/',
    'https://pages.example/privacy',
    'https://pages.example/',
  ])
    options?.onNewWindow?.(page)
  expect(host.openInBrowser.mock.calls).toEqual([['https://pages.example/privacy']])
  expect(host.quit).not.toHaveBeenCalled()
})

test('when the workspace cannot be reached, the application says so and ends', async () => {
  const host = testHost(() => Promise.reject(new Error('net::ERR_NAME_NOT_RESOLVED')))
  // This resolves although loading fails: the failure is caught, shown and followed by quitting.
  await openCloudDesktop(host, 'https://shop.shops.example')
  expect(host.showError.mock.calls[0]?.[1]).toMatch('تعذر الاتصال بالمساحة السحابية')
  expect(host.quit).toHaveBeenCalledOnce()
})

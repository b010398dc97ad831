/*
 * Checks which addresses count as a shop's workspace: a path on the hosting's host or a subdomain
 * of the tenants' domain, and nothing that merely resembles them. The deployment's hosts are
 * replaced by example ones, and the last test sets the environment variable, which goes before
 * them.
 */
import { expect, test, vi } from 'vitest'
import { validateCloudUrl } from './workspace-address.ts'

vi.mock(import('#common/deployment.ts'), async original => ({
  ...(await original()),
  HOSTED_WORKSPACE_HOST: 'workspace.example',
  TENANTS_PARENT_DOMAIN: 'shops.example',
}))

/**
 * The form that the check asks for: /t/, 32 lowercase hex digits and a closing slash.
 */
const PATH = '/t/0123456789abcdef0123456789abcdef/'
const REFUSED = 'Use the HTTPS workspace address supplied by KOLVENPOS.'

// The URL parser drops port 443, as it is the default of https. A path address keeps its closing
// slash, while a subdomain is returned as a bare origin.
test.each([
  [`https://workspace.example${PATH}`, `https://workspace.example${PATH}`],
  [`https://workspace.example:443${PATH}`, `https://workspace.example${PATH}`],
  ['https://my-shop-2.shops.example/', 'https://my-shop-2.shops.example'],
  ['https://my-shop-2.shops.example', 'https://my-shop-2.shops.example'],
])('%s is the workspace %s', (address, accepted) => expect(validateCloudUrl(address)).toBe(accepted))

// Even a lone "?" is refused: it stays in the parsed href, which then differs from host and path
// put together.
test.each([
  `http://workspace.example${PATH}`,
  `https://workspace.example${PATH.toUpperCase()}`,
  `https://workspace.example${PATH.slice(0, -1)}`,
  `https://workspace.example${PATH}page`,
  `https://workspace.example:8443${PATH}`,
  `https://owner@workspace.example${PATH}`,
  `https://workspace.example${PATH}?`,
  `https://workspace.example${PATH}#page`,
  `https://workspace.example.evil.example${PATH}`,
  'https://workspace.example/',
  'https://shop.shops.example/login',
  'https://shop.shops.example:8443/',
  'https://a.shop.shops.example/',
  'https://shops.example/',
])('%s is refused', address => expect(() => validateCloudUrl(address)).toThrow(REFUSED))

test('the environment names another hosting, with its port', () => {
  vi.stubEnv('KOLVEN_WORKSPACE_HOST', 'localhost:8443')
  expect(validateCloudUrl(`https://localhost:8443${PATH}`)).toBe(`https://localhost:8443${PATH}`)
  for (const host of ['localhost', 'localhost:443', 'workspace.example'])
    expect(() => validateCloudUrl(`https://${host}${PATH}`)).toThrow(REFUSED)
  // no host, so there is no hosting, rather than the deployment's
  vi.stubEnv('KOLVEN_WORKSPACE_HOST', 'https://localhost:8443')
  expect(() => validateCloudUrl(`https://workspace.example${PATH}`)).toThrow(REFUSED)
})

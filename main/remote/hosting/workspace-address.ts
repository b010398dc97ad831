import { HOSTED_WORKSPACE_HOST, TENANTS_PARENT_DOMAIN } from '#common/deployment.ts'
import { refusal } from '#contract/domain-error.ts'
import { hostingMessages } from '#contract/messages/hosting-messages.ts'

/** The hosting's host, with its port if it has one. Undefined while none is set, also when the setting is no host. */
export function findWorkspaceHost(): string | undefined {
  const url = URL.parse(`https://${process.env.KOLVEN_WORKSPACE_HOST || HOSTED_WORKSPACE_HOST}/`)
  return url?.href === `https://${url?.host}/` ? url.host : undefined
}

/** A shop's workspace has a path of the hosting's host, or a subdomain of its own. */
export function validateCloudUrl(address: string): string {
  const { href, host, origin, pathname } = new URL(address)
  // a user name, a query or a fragment would stand between these
  const isPlain = href === `https://${host}${pathname}`
  if (isPlain && host === findWorkspaceHost() && /^\/t\/[\da-f]{32}\/$/.test(pathname)) return href
  if (isPlain && isTenantHost(host) && pathname === '/') return origin
  throw refusal(hostingMessages.workspaceAddress)
}

function isTenantHost(host: string): boolean {
  const [label = '', ...parent] = host.split('.')
  return /^[a-z\d-]+$/.test(label) && parent.length > 0 && parent.join('.') === TENANTS_PARENT_DOMAIN
}

/** A fixed nonce that only the development page's own scripts carry. */
const DEV_CSP_NONCE = 'kolven-development-screen'

const LOCAL_SERVERS = ['localhost', '127.0.0.1']
const on = (scheme: string): string => LOCAL_SERVERS.map(host => `${scheme}://${host}:*`).join(' ')

/** Allows the screens their own origin only. A development server needs a little more. */
export function buildRendererContentSecurityPolicy(development: boolean): string {
  const directives = development
    ? [
        "default-src 'self'",
        `script-src 'self' ${on('http')} 'nonce-${DEV_CSP_NONCE}'`,
        "style-src 'self' 'unsafe-inline'",
        "font-src 'self' data:",
        "img-src 'self' data:",
        `connect-src 'self' ${on('http')} ${on('ws')}`,
      ]
    : [
        "default-src 'self'",
        "base-uri 'self'",
        "object-src 'none'",
        "frame-ancestors 'none'",
        "script-src 'self'",
        "style-src 'self' 'unsafe-inline'",
        "font-src 'self' data:",
        "img-src 'self' data:",
        "connect-src 'self'",
      ]
  return directives.join('; ')
}

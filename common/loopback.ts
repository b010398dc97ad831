// tested on the parsed host, where every spelling of an IP address has become the plain one
const LOOPBACK = /^(localhost|127(\.\d+){3}|\[::1\])$/

export const isLoopback = ({ hostname }: URL): boolean => LOOPBACK.test(hostname)

/** True for https, and for http that doesn't leave this machine. */
export const isPrivate = (url: URL): boolean =>
  url.protocol === 'https:' || (url.protocol === 'http:' && isLoopback(url))

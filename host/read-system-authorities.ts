import { trustsAuthority } from './windows/trusts-authority.ts'

/** The certificates of all authorities that the system trusts and Node by itself doesn't, as PEM. */
export async function readSystemAuthorities(): Promise<string[]> {
  const { getCACertificates } = await import('node:tls')
  const { X509Certificate } = await import('node:crypto')
  const seen = new Set(getCACertificates().map(pem => new X509Certificate(pem).fingerprint256))
  return getCACertificates('system').filter(pem => {
    const { fingerprint256, raw } = new X509Certificate(pem)
    if (seen.has(fingerprint256)) return false
    seen.add(fingerprint256)
    // Node also hands out what Windows keeps in order to refuse it
    return process.platform !== 'win32' || trustsAuthority(raw)
  })
}

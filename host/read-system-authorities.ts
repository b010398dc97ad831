/** The certificates of all authorities that the system trusts and Node by itself doesn't, as PEM. */
export async function readSystemAuthorities(): Promise<string[]> {
  const { getCACertificates } = await import('node:tls')
  const { X509Certificate } = await import('node:crypto')
  const fingerprint = (certificate: string) => new X509Certificate(certificate).fingerprint256
  const further = new Map(
    getCACertificates('system').map(certificate => [fingerprint(certificate), certificate]),
  )
  for (const certificate of getCACertificates()) further.delete(fingerprint(certificate))
  return [...further.values()]
}

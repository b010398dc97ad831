import { bytesAt, WindowsError, windowsLibrary } from './calls.ts'

const crypt32 = windowsLibrary('crypt32.dll', {
  CertCreateCertificateContext: { arguments: ['uint32', 'pointer', 'uint32'], return: 'pointer' },
  CertGetCertificateChain: {
    arguments: ['pointer', 'pointer', 'pointer', 'pointer', 'pointer', 'uint32', 'pointer', 'pointer'],
    return: 'int32',
  },
})

const X509 = 1
/** Neither its issuers nor a root that Windows has yet to install: each could take 15 seconds. */
const ASK_NO_SERVER = 0x4 | 0x100 | 0x2000
const CHAIN_PARAMETERS_BYTES = 32

const UNTRUSTED_ROOT = 0x20
const EXPLICIT_DISTRUST = 0x400_0000

/**
 * What Windows itself thinks of a certificate in its stores. Some are there to be refused, such as those that came with
 * new computers and whose keys became known, and any program may add intermediate ones.
 */
export function trustsAuthority(certificate: Buffer): boolean {
  const context = crypt32().CertCreateCertificateContext(X509, certificate, certificate.length)
  if (!context) throw new WindowsError('CertCreateCertificateContext')
  const forAnyUse = Buffer.alloc(CHAIN_PARAMETERS_BYTES)
  forAnyUse.writeUInt32LE(CHAIN_PARAMETERS_BYTES)
  const chain = Buffer.alloc(8)
  if (!crypt32().CertGetCertificateChain(null, context, null, null, forAnyUse, ASK_NO_SERVER, null, chain))
    throw new WindowsError('CertGetCertificateChain')
  // after the size of the record
  const objections = bytesAt(chain.readBigUInt64LE(), 8).readUInt32LE(4)
  return (objections & (UNTRUSTED_ROOT | EXPLICIT_DISTRUST)) === 0
}

import type { Fault as CommonFault } from '../loopback/faults.ts'
import type { Finding } from './answers.ts'
import type { CertificateFlaws } from './certificate-authority.ts'

/** The faults that a test can make the gateway simulate. */
export type Fault =
  | CommonFault
  | { readonly kind: 'warn'; readonly warnings: readonly Finding[] }
  | ({ readonly kind: 'flawed-certificate' } & CertificateFlaws)

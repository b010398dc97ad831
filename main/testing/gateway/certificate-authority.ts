import { generateKeyPairSync, type KeyObject, randomBytes, sign } from 'node:crypto'
import {
  der,
  derBitString,
  derContextExplicit,
  derInteger,
  derIntegerFromBytes,
  derOctetString,
  derOid,
  derPrintableString,
  derSequence,
  derUtf8String,
  OID,
  rdn,
  TAG,
} from '#main/einvoice/index.ts'
import type { CertificateRequest } from './certificate-request.ts'

const YEAR = 365 * 24 * 3600 * 1000
const ALGORITHM = derSequence(derOid(OID.ecdsaWithSha256))
const ISSUER = derSequence(
  rdn(OID.countryName, derPrintableString('SA')),
  rdn(OID.commonName, derUtf8String('Test Gateway CA')),
)

/** What can be wrong with a certificate that was issued. */
export interface CertificateFlaws {
  readonly otherKey?: boolean
  /** In place of the one that was asked for. */
  readonly vatNumber?: string
  readonly validFrom?: Date
  readonly validTo?: Date
}

type Holder = Pick<CertificateRequest, 'key' | 'subject' | 'alternativeName'>

const newKeyPair = () => generateKeyPairSync('ec', { namedCurve: 'secp256k1' })

export class CertificateAuthority {
  readonly #keys = newKeyPair()
  readonly #now: () => Date
  /** The one certificate that the sandbox gives to everybody. */
  readonly sample: Buffer

  constructor(now: () => Date) {
    this.#now = now
    const subject = derSequence(rdn(OID.commonName, derUtf8String('Sample')))
    this.sample = this.issue({
      key: newKeyPair().publicKey,
      subject,
      alternativeName: nameWith('399999999999993'),
    })
  }

  get publicKey(): KeyObject {
    return this.#keys.publicKey
  }

  sign(message: Uint8Array): Buffer {
    return sign('sha256', message, this.#keys.privateKey)
  }

  /** An X.509 certificate in DER, good for five years. */
  issue(holder: Holder, flaws: CertificateFlaws = {}): Buffer {
    const { validFrom = this.#now(), validTo = new Date(this.#now().getTime() + 5 * YEAR) } = flaws
    const key = flaws.otherKey ? newKeyPair().publicKey : holder.key
    const alternativeName = flaws.vatNumber ? nameWith(flaws.vatNumber) : holder.alternativeName
    const content = derSequence(
      derContextExplicit(0, derInteger(2)),
      derIntegerFromBytes(randomBytes(19)),
      ALGORITHM,
      ISSUER,
      derSequence(time(validFrom), time(validTo)),
      holder.subject,
      key.export({ format: 'der', type: 'spki' }),
      derContextExplicit(
        3,
        derSequence(derSequence(derOid(OID.subjectAltName), derOctetString(alternativeName))),
      ),
    )
    return derSequence(content, ALGORITHM, derBitString(this.sign(content)))
  }
}

const nameWith = (vatNumber: string): Buffer =>
  derSequence(derContextExplicit(4, derSequence(rdn(OID.userId, derUtf8String(vatNumber)))))

function time(instant: Date): Buffer {
  const text = instant.toISOString().replace(/[-:T]|\.\d+/g, '')
  return instant.getUTCFullYear() < 2050
    ? der(TAG.UTC_TIME, Buffer.from(text.slice(2)))
    : der(TAG.GENERALIZED_TIME, Buffer.from(text))
}

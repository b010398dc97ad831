/*
 * Issues X.509 certificates for the test gateway from a key pair made anew for each authority.
 * `issue` fills in what the holder asked for, unless a test passes flaws that replace the key, the
 * VAT number or the dates. The sample is made once, in the constructor, by the same path.
 */
import { generateKeyPairSync, type KeyObject, sign } from 'node:crypto'
import {
  derContextExplicit,
  derPrintableString,
  derSequence,
  derUtf8String,
  OID,
  rdn,
} from '#main/einvoice/index.ts'
import { issueCertificate } from '../issue-certificate.ts'
import type { CertificateRequest } from './certificate-request.ts'

/**
 * Leap days are not counted, so five of these are 1,825 days.
 */
const YEAR = 365 * 24 * 3600 * 1000
const ISSUER = derSequence(
  rdn(OID.countryName, derPrintableString('SA')),
  rdn(OID.commonName, derUtf8String('Test Gateway CA')),
)

/** What can be wrong with a certificate that was issued. */
export interface CertificateFlaws {
  /**
   * Certifies a fresh key whose private half is dropped at once, so nothing the device signs fits
   * its certificate.
   */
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
    // Has to come before the sample, because `issue` reads the clock for its default dates.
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
    // Each date falls back by itself: with only `validFrom` given, the end still counts from now.
    const { validFrom = this.#now(), validTo = new Date(this.#now().getTime() + 5 * YEAR) } = flaws
    const key = flaws.otherKey ? newKeyPair().publicKey : holder.key
    const alternativeName = flaws.vatNumber ? nameWith(flaws.vatNumber) : holder.alternativeName
    const { subject } = holder
    return issueCertificate(
      { key, subject, alternativeName, issuer: ISSUER, validFrom, validTo },
      this.#keys.privateKey,
    )
  }
}

/**
 * Tag 4 is the directory name among the forms of an alternative name.
 */
const nameWith = (vatNumber: string): Buffer =>
  derSequence(derContextExplicit(4, derSequence(rdn(OID.userId, derUtf8String(vatNumber)))))

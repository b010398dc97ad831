/*
 * Encodes single parts of a distinguished name, and turns a whole encoded name into text.
 */
import { type DerElement, decodeOid, derChildren, derContent } from '../asn1/der-reader.ts'
import { derOid, derSequence, derSet } from '../asn1/der-writer.ts'

const DN_LABELS: Readonly<Record<string, string>> = {
  '2.5.4.3': 'CN',
  '2.5.4.4': 'SN',
  '2.5.4.5': 'SERIALNUMBER',
  '2.5.4.6': 'C',
  '2.5.4.7': 'L',
  '2.5.4.8': 'ST',
  '2.5.4.10': 'O',
  '2.5.4.11': 'OU',
  '2.5.4.12': 'T',
  '0.9.2342.19200300.100.1.1': 'UID',
  '0.9.2342.19200300.100.1.25': 'DC',
  '1.2.840.113549.1.9.1': 'E',
}

/** A relative distinguished name with one attribute. */
export const rdn = (oid: string, value: Uint8Array): Buffer => derSet(derSequence(derOid(oid), value))

/** As the signature names its issuer: the last part first, and nothing escaped. */
export function formatName(bytes: Uint8Array, name: DerElement): string {
  // Only the first attribute of each part is read, and a part without a type or value is left out.
  // A type without a label appears as its dotted number.
  const parts = derChildren(bytes, name).flatMap(part => {
    const [attribute] = derChildren(bytes, part)
    const [type, value] = attribute ? derChildren(bytes, attribute) : []
    if (!type || !value) return []
    const oid = decodeOid(derContent(bytes, type))
    return `${DN_LABELS[oid] ?? oid}=${decodeDnValue(bytes, value)}`
  })
  // Parts encoded as C=SA, O=Rose become "O=Rose, C=SA".
  return parts.reverse().join(', ')
}

/**
 * Reads every value as UTF-8 whatever its tag, which also suits plain ASCII strings.
 */
const decodeDnValue = (bytes: Uint8Array, value: DerElement): string => derContent(bytes, value).toString()

import { der, derSequence, readDer } from '#main/einvoice/index.ts'
import { childrenOf, contentOf } from './der-paths.ts'

/** The values of a QR payload by tag; its fields have the form of DER elements. */
export function readQrFields(payload: string): Map<number, Buffer> {
  const fields = childrenOf(derSequence(Buffer.from(payload, 'base64')))
  return new Map(fields.map(field => [readDer(field).tag, contentOf(field)]))
}

export const writeQrFields = (fields: ReadonlyMap<number, Buffer>): string =>
  Buffer.concat([...fields].map(([tag, value]) => der(tag, value))).toString('base64')

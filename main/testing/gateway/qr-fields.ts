import { der, derContent, readDer } from '#main/einvoice/index.ts'

/** The values of a QR payload by tag; its fields have the form of DER elements. */
export function readQrFields(payload: string): Map<number, Buffer> {
  const bytes = Buffer.from(payload, 'base64')
  const fields = new Map<number, Buffer>()
  for (let at = 0; at < bytes.length; ) {
    const field = readDer(bytes, at)
    fields.set(field.tag, derContent(bytes, field))
    at = field.end
  }
  return fields
}

export const writeQrFields = (fields: ReadonlyMap<number, Buffer>): string =>
  Buffer.concat([...fields].map(([tag, value]) => der(tag, value))).toString('base64')

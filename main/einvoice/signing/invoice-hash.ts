import { hash } from 'node:crypto'
import { XMLProcessingError } from '../errors.ts'
import { type Result, resultOf, succeed } from '../result.ts'
import { XML_NAMESPACES } from '../ubl/names.ts'
import { canonicalizeDocument } from '../xml/canonical-xml.ts'
import { parseXML } from '../xml/parse-xml.ts'
import { isElement, localNameOf, textOf, type XmlDocument, type XmlNode } from '../xml/xml-document.ts'

const { ext, cac, cbc } = XML_NAMESPACES
export const ZATCA_NAMESPACES = { ext, cac, cbc } as const

/** Base64 of the SHA-256 of the canonical document; the same before and after signing. */
export function computeInvoiceHash(xml: string): Result<string, XMLProcessingError> {
  const canonical = canonicalizeForSigning(xml)
  return canonical.success ? succeed(hash('sha256', canonical.data, 'base64')) : canonical
}

export function canonicalizeForSigning(xml: string): Result<string, XMLProcessingError> {
  const parsed = parseXML(xml)
  if (!parsed.success) return parsed
  return resultOf(
    () => {
      removeSignatureExclusions(parsed.data)
      if (!parsed.data.children.some(isElement)) throw new Error('no root element is left')
      return canonicalizeDocument(parsed.data)
    },
    reason => new XMLProcessingError(`Canonicalization failed: ${reason}`, 'canonicalizeForSigning'),
  )
}

/** Takes out what signing adds or changes. The white space around it stays, and is hashed. */
export function removeSignatureExclusions(parent: XmlDocument): void {
  if (parent.children.some(isExcluded)) parent.children = parent.children.filter(node => !isExcluded(node))
  for (const child of parent.children) if (isElement(child)) removeSignatureExclusions(child)
}

const isExcluded = (node: XmlNode): boolean =>
  isElement(node) &&
  (isNamed(node, ext, 'UBLExtensions') ||
    isNamed(node, cac, 'Signature') ||
    (isNamed(node, cac, 'AdditionalDocumentReference') &&
      node.children.some(child => isNamed(child, cbc, 'ID') && textOf(child) === 'QR')))

const isNamed = (node: XmlNode, namespace: string, localName: string): boolean =>
  isElement(node) &&
  node.name.endsWith(localName) &&
  localNameOf(node.name) === localName &&
  node.namespace === namespace

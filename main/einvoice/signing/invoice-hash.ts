/*
 * Reduces an invoice to the canonical text that is hashed. The text is parsed into a tree, the
 * parts that signing fills in are cut out of that tree, and the rest is written canonically. A
 * parser error is handed on unchanged, while a later exception becomes an error of
 * `canonicalizeForSigning`.
 */
import { hash } from 'node:crypto'
import { XMLProcessingError } from '../errors.ts'
import { type Result, resultOf, succeed } from '../result.ts'
import { XML_NAMESPACES } from '../ubl/names.ts'
import { canonicalizeDocument } from '../xml/canonical-xml.ts'
import { parseXML } from '../xml/parse-xml.ts'
import { isElement, textOf, type XmlDocument, type XmlElement, type XmlNode } from '../xml/xml-document.ts'

const { ext, cac, cbc } = XML_NAMESPACES
const ZATCA_NAMESPACES = { ext, cac, cbc } as const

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
      // This changes the tree in place, which is harmless as it was parsed for this call alone.
      removeSignatureExclusions(parsed.data)
      // The root itself can be among the excluded elements, for example when a bare UBLExtensions
      // block is passed in.
      if (!parsed.data.children.some(isElement)) throw new Error('no root element is left')
      return canonicalizeDocument(parsed.data)
    },
    reason => new XMLProcessingError(`Canonicalization failed: ${reason}`, 'canonicalizeForSigning'),
  )
}

/** Takes out what signing adds or changes. The white space around it stays, and is hashed. */
function removeSignatureExclusions(parent: XmlDocument): void {
  // An excluded element goes with its whole subtree, and only kept elements are searched further
  // down.
  parent.children = parent.children.filter(child => {
    if (!isElement(child)) return true
    if (isExcluded(child)) return false
    removeSignatureExclusions(child)
    return true
  })
}

/**
 * The namespace decides and not the prefix, so a document may bind other prefixes.
 */
function isExcluded(element: XmlElement): boolean {
  switch (element.localName) {
    case 'UBLExtensions':
      return element.namespace === ZATCA_NAMESPACES.ext
    case 'Signature':
      return element.namespace === ZATCA_NAMESPACES.cac
    case 'AdditionalDocumentReference':
      return element.namespace === ZATCA_NAMESPACES.cac && element.children.some(isQrId)
    default:
      return false
  }
}

/**
 * The text must match exactly: " QR" with a leading blank does not count.
 */
const isQrId = (node: XmlNode): boolean =>
  isElement(node) &&
  node.localName === 'ID' &&
  node.namespace === ZATCA_NAMESPACES.cbc &&
  textOf(node) === 'QR'

/*
 * Holds the fixed names and texts that the UBL builders share. They end up in the document, so
 * changing one changes its hash.
 */
import { attributesText } from '../xml/write-xml.ts'

export const XML_NAMESPACES = {
  ubl: 'urn:oasis:names:specification:ubl:schema:xsd:Invoice-2',
  cac: 'urn:oasis:names:specification:ubl:schema:xsd:CommonAggregateComponents-2',
  cbc: 'urn:oasis:names:specification:ubl:schema:xsd:CommonBasicComponents-2',
  ext: 'urn:oasis:names:specification:ubl:schema:xsd:CommonExtensionComponents-2',
} as const

/**
 * attributesText puts a space before each attribute; the first is trimmed off, so whoever writes
 * this after a tag name must add one.
 */
export const XML_NS_DECLARATIONS = attributesText({
  xmlns: XML_NAMESPACES.ubl,
  'xmlns:cac': XML_NAMESPACES.cac,
  'xmlns:cbc': XML_NAMESPACES.cbc,
  'xmlns:ext': XML_NAMESPACES.ext,
}).trimStart()

export const QR_PLACEHOLDER = 'SET_QR_CODE_DATA'

export const SIGNATURE_ID = 'urn:oasis:names:specification:ubl:signature:Invoice'
export const SIGNATURE_METHOD = 'urn:oasis:names:specification:ubl:dsig:enveloped:xades'

/** One indentation level of the document. The hash covers white space. */
export const INDENT = '  '

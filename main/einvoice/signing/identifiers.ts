export const DSIG_NAMESPACE = 'http://www.w3.org/2000/09/xmldsig#'
export const XADES_NAMESPACE = 'http://uri.etsi.org/01903/v1.3.2#'

export const ALGORITHM = {
  sha256: 'http://www.w3.org/2001/04/xmlenc#sha256',
  ecdsa: 'http://www.w3.org/2001/04/xmldsig-more#ecdsa-sha256',
  canonicalXml: 'http://www.w3.org/2006/12/xml-c14n11',
  xpath: 'http://www.w3.org/TR/1999/REC-xpath-19991116',
} as const

export const SIGNED_PROPERTIES_ID = 'xadesSignedProperties'

/** One indentation level of the signature block. The digest of the signed properties covers white space. */
export const BLOCK_INDENT = '    '

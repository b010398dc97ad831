import { ParseOption, XmlC14NMode, XmlDocument } from 'libxml2-wasm'

// libxml2 and none of our own XML code: a fault of ours must not be able to agree with itself.

const UBL = 'urn:oasis:names:specification:ubl:schema:xsd'
const PREFIXES = {
  cac: `${UBL}:CommonAggregateComponents-2`,
  cbc: `${UBL}:CommonBasicComponents-2`,
  ext: `${UBL}:CommonExtensionComponents-2`,
  ds: 'http://www.w3.org/2000/09/xmldsig#',
  xades: 'http://uri.etsi.org/01903/v1.3.2#',
}
const UNSIGNED = "//ext:UBLExtensions | //cac:Signature | //cac:AdditionalDocumentReference[cbc:ID='QR']"

export class ReferenceXml {
  readonly #document: XmlDocument

  /** Throws when the text is not well formed. */
  constructor(xml: string | Buffer) {
    this.#document = XmlDocument.fromBuffer(Buffer.from(xml), { option: ParseOption.XML_PARSE_NO_XXE })
  }

  text(path: string): string {
    return this.#document.get(path, PREFIXES)?.content ?? ''
  }

  texts(path: string): string[] {
    return this.#document.find(path, PREFIXES).map(node => node.content)
  }

  /** Canonical XML 1.1 of what a signature covers; the other parts are gone afterwards. */
  canonicalizeSignedParts(): string {
    for (const node of this.#document.find(UNSIGNED, PREFIXES)) node.remove()
    return this.#document.canonicalizeToString({ mode: XmlC14NMode.XML_C14N_1_1 })
  }

  [Symbol.dispose](): void {
    this.#document.dispose()
  }
}

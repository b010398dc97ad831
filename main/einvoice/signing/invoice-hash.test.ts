/*
 * Holds our canonical form of an invoice against that of libxml2, an independent reader: the same
 * text goes through `ours` and `byLibxml2`, and the two strings must be equal. The inputs run from
 * the signed examples over awkward texts and a document in another writer's style to randomly
 * damaged ones. The last test covers input that has to be refused before anything is hashed.
 */
import { expect, test } from 'vitest'
import { ReferenceXml } from '#main/testing/gateway/reference-xml.ts'
import { pick, randomNumbers } from '#main/testing/random-numbers.ts'
import { STANDARD, testInvoice } from '#main/testing/test-invoice.ts'
import { unwrap } from '../result.ts'
import { EXAMPLES, exampleXml, expected } from '../test-examples.ts'
import { mutateText } from '../test-mutations.ts'
import { errorOf } from '../test-tools.ts'
import { buildInvoiceXml } from '../ubl/invoice-xml.ts'
import { XML_NAMESPACES } from '../ubl/names.ts'
import { canonicalizeForSigning, computeInvoiceHash } from './invoice-hash.ts'

/**
 * `using` disposes of the document when the function is left, after the result has been computed
 * and also if that throws.
 */
function byLibxml2(xml: string): string {
  using document = new ReferenceXml(xml)
  return document.canonicalizeSignedParts()
}

const ours = (xml: string) => unwrap(canonicalizeForSigning(xml))

// The stored hash checks the whole path, the comparison of the text before hashing shows where a
// difference begins.
test.each(EXAMPLES)('the signed %s example has its hash, and the canonical bytes of libxml2', name => {
  expect(unwrap(computeInvoiceHash(exampleXml(name)))).toBe(expected.invoices[name].invoiceHash)
  expect(ours(exampleXml(name))).toBe(byLibxml2(exampleXml(name)))
})

test.each([
  'قهوة \u200fعربية ١٢٣ 😀',
  `"quoted" 'twice'`,
  'A & B &amp; &#65; <b> ]]>',
  "$& $1 $$ $` $'",
  '',
  ' \t one\r\ntwo\rthree\n',
  '\u0085\u2028\u00a0\ufeff\ufffd',
])('an invoice with %j in its texts and attributes canonicalises as in libxml2', text => {
  const lines = testInvoice().lines.map(line => ({ ...line, name: text, unitCode: text }))
  const xml = unwrap(buildInvoiceXml(testInvoice({ ...STANDARD, id: text, note: text, lines })))
  expect(ours(xml)).toBe(byLibxml2(xml))
})

/**
 * The prefixes mislead on purpose: `a` and `b` stand for the real cac and cbc namespaces, while
 * `cac` stands for another. The first document reference has the ID "QR" once its CDATA part is
 * joined, so it is left out. The second stays, because its own ID begins with a blank and the
 * matching one sits a level deeper, inside `h`.
 */
const FOREIGN = `\ufeff<?xml version='1.0' encoding="utf-8"?>
<?before a?><!-- gone -->
<Invoice xmlns:z="urn:a" xmlns="urn:d" xmlns:a='${XML_NAMESPACES.cac}' xmlns:b="${XML_NAMESPACES.cbc}" xmlns:cac="urn:other">
 <e z:k="1" a:k="2" k = '"&#9;&#xA;\t>' xml:lang="ar" xmlns:z="urn:a"><f xmlns=""><g xmlns=""/></f ></e>
 <a:Signature>excluded by its namespace</a:Signature><cac:Signature>kept despite its prefix</cac:Signature>
 <a:AdditionalDocumentReference><b:ID>Q<![CDATA[R]]></b:ID></a:AdditionalDocumentReference>
 <a:AdditionalDocumentReference><b:ID> QR</b:ID><h><b:ID>QR</b:ID></h></a:AdditionalDocumentReference>
 <![CDATA[<&>]]>&#13;&#x1F600;&apos;<!-- gone --><?inside?>
</Invoice><?after  b ?>`

test('a document formatted by another writer canonicalises as in libxml2', () => {
  expect(ours(FOREIGN)).toBe(byLibxml2(FOREIGN))
})

test('whatever we accept of 3,000 damaged documents, libxml2 reads alike', () => {
  // A fixed seed gives the same damage in every run, so a failure can be repeated.
  const random = randomNumbers(2027)
  const pieces = [
    ...'<>&"\'/=:; \t\r\n\0!?-x',
    '&#0;',
    '&#xD800;',
    '&nbsp;',
    ']]>',
    '<x>',
    '<x/>',
    '<!--',
    ' k="1"',
    ' q:k="1"',
  ]
  // a namespace's name is any text to us, and must be a URI to libxml2
  const namespaces = (xml: string) => xml.match(/xmlns[^=<>]*=\s*("[^"]*"|'[^']*')/g) ?? []
  const originals = [FOREIGN, exampleXml('standard')]
  // Only declarations found letter for letter in the undamaged documents are compared, which sets
  // aside those whose name was altered.
  const known = new Set(originals.flatMap(namespaces))
  let accepted = 0
  for (let round = 0; round < 3000; round++) {
    const xml = mutateText(pick(random, originals), pieces, random)
    const canonical = canonicalizeForSigning(xml)
    // Refusing is a right answer whatever libxml2 does, as long as it is a proper error and not an
    // exception.
    if (!canonical.success) expect(canonical.error.code).toBe('XML_PROCESSING_ERROR')
    else if (namespaces(xml).every(declaration => known.has(declaration))) {
      accepted++
      expect(canonical.data, xml).toBe(byLibxml2(xml))
    }
  }
  // Without this floor the test would also pass if every document were refused.
  expect(accepted).toBeGreaterThan(500)
})

// The title shows the index of a case and not its text, as the last one is 300,000 characters
// long.
test.each([
  ['', 'no root element'],
  ['<a/><b/>', 'more than one root element'],
  ['<a></ab>', 'the end tag of a is missing'],
  ['<a k="1" k="2"/>', 'attribute k is repeated'],
  ['<x:a/>', 'the prefix of x:a is not declared'],
  ['<a>\x1d</a>', 'character U+001D is not allowed'],
  ['<a>\ud83d</a>', 'half of a surrogate pair'],
  ['<!DOCTYPE a [<!ENTITY e SYSTEM "file:///etc/passwd">]><a>&e;</a>', 'a document type'],
  ['<a>'.repeat(100_000), 'elements nested too deeply'],
])('what is not well formed has no hash (%#)', (xml, diagnostic) => {
  expect(errorOf(computeInvoiceHash(xml))).toMatchObject({
    operation: 'parseXML',
    message: expect.stringContaining(`XML parsing failed: ${diagnostic}`),
  })
})

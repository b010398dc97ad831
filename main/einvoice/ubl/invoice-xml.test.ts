/*
 * Checks that the invoice builder reproduces the examples exactly, that separately built parts fit
 * unchanged into the whole, and that incomplete data ends in an XML_ERROR instead of a document.
 * The builder is called here without validateInvoice, so the last group reaches the checks made
 * while writing.
 */
import { hash } from 'node:crypto'
import { expect, test } from 'vitest'
import { testInvoice } from '#main/testing/test-invoice.ts'
import { unwrap } from '../result.ts'
import { resolvePreviousInvoiceHash } from '../signing/previous-hash.ts'
import { EXAMPLES, exampleInvoice, exampleXml, expected } from '../test-examples.ts'
import { errorOf } from '../test-tools.ts'
import { buildInvoiceXml } from './invoice-xml.ts'
import { buildLineXml } from './line-xml.ts'
import { buildPartyXml } from './party-xml.ts'
import { buildTaxSubtotalXml } from './tax-xml.ts'

test.each(EXAMPLES)('the unsigned %s example, to the byte', name => {
  const invoice = exampleInvoice(name)
  // The builder writes the hash as it is given, so the previous hash has to be resolved first.
  const previousInvoiceHash = resolvePreviousInvoiceHash(invoice.previousInvoiceHash)
  const xml = unwrap(buildInvoiceXml({ ...invoice, previousInvoiceHash }))
  expect(hash('sha256', xml)).toBe(expected.invoices[name].unsignedSha256)
})

// The line feeds on both sides make indentation count: a part written one level off would not be
// found.
test('a party, a line and a subtotal by themselves are whole lines of the document', () => {
  const { seller, lines, taxSubtotals } = exampleInvoice('standard')
  for (const part of [
    buildPartyXml(seller, 'Supplier', '  '),
    ...lines.map(line => buildLineXml(line, 'USD')),
    ...taxSubtotals.map(subtotal => buildTaxSubtotalXml(subtotal, 'USD')),
  ])
    expect(exampleXml('standard')).toContain(`\n${part}\n`)
})

const { seller } = testInvoice()
// Each row breaks one required text, attribute, number or list. The cause for absent lines is
// empty because that error comes from the JavaScript engine, whose wording is not pinned down.
test.each<[object, string]>([
  [
    { seller: { ...seller, address: { ...seller.address, street: undefined } } },
    'cbc:StreetName has no text',
  ],
  [{ seller: { ...seller, identification: { value: '1' } } }, 'schemeID has no text'],
  [{ billingReference: {} }, 'cbc:ID has no text'],
  [{ payableAmount: undefined }, 'toFixedHalfUp: expected finite number, got undefined'],
  [{ taxTotal: Number.NaN }, 'toFixedHalfUp: expected finite number, got NaN'],
  [{ lines: undefined }, ''],
])('nothing is written with a hole in it (%#)', (changes, cause) => {
  expect(errorOf(buildInvoiceXml(testInvoice(changes)))).toMatchObject({
    code: 'XML_ERROR',
    message: expect.stringContaining(`Failed to build invoice XML: ${cause}`),
  })
})

/*
 * Gives the tests the example invoices, their signed XML and the credentials, with the inputs and
 * the expected values kept in separate JSON files.
 */
import { readFileSync } from 'node:fs'
import expected from './examples/expected.json' with { type: 'json' }
import inputs from './examples/inputs.json' with { type: 'json' }
import type { Invoice } from './invoice/invoice.ts'
import type { Credentials } from './signing/sign-invoice.ts'

export { expected, inputs }

export const EXAMPLES = ['simplified', 'standard', 'credit'] as const
type Example = (typeof EXAMPLES)[number]

// JSON knows texts, not the code lists
export const exampleInvoice = (name: Example) => inputs.invoices[name] as Invoice

/**
 * Resolved from this module's own location, so the working directory of the test run does not
 * matter.
 */
export const exampleXml = (name: Example): string =>
  readFileSync(new URL(`examples/${name}.signed.xml`, import.meta.url), 'utf8')

export const credentials: Credentials = {
  privateKey: expected.privateKeyPem,
  certificate: inputs.certificateToken,
  secret: 'not needed for signing',
}

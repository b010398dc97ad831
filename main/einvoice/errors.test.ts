import { expect, test } from 'vitest'
import * as errors from './errors.ts'

test.each([
  ['ZATCAError', errors.ZATCAError, 'ZATCA_ERROR', {}],
  ['ValidationError', errors.ValidationError, 'VALIDATION_ERROR', { details: [] }],
  ['SigningError', errors.SigningError, 'SIGNING_ERROR', { operation: 'unknown' }],
  ['CertificateError', errors.CertificateError, 'CERTIFICATE_ERROR', {}],
  ['CSRError', errors.CSRError, 'CSR_ERROR', {}],
  ['XMLError', errors.XMLError, 'XML_ERROR', {}],
  ['ConfigurationError', errors.ConfigurationError, 'CONFIGURATION_ERROR', {}],
  ['XMLProcessingError', errors.XMLProcessingError, 'XML_PROCESSING_ERROR', { operation: 'unknown' }],
] as const)('a %s is one of the family, with its code', (name, Kind, code, fields) => {
  const error = new Kind('why')
  expect(error).toBeInstanceOf(errors.ZATCAError)
  expect(error).toMatchObject({ name, code, message: 'why', timestamp: expect.any(Date), ...fields })
})

test.each([
  [{ errors: [{ code: 'A', message: 'one' }, { message: 'two' }] }, 'one; two', 2],
  [{}, 'API request failed with status 400', 0],
])('an APIError from the body %j', (body, message, count) => {
  const error = errors.APIError.fromResponse(400, body)
  expect(error).toMatchObject({
    name: 'APIError',
    code: 'API_ERROR',
    message,
    statusCode: 400,
    response: body,
  })
  expect(error.zatcaErrors).toHaveLength(count)
})

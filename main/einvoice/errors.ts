import { errorListOf, type GatewayError } from './gateway/records.ts'

export class ZATCAError extends Error {
  readonly code: string
  readonly timestamp = new Date()

  constructor(message: string, code = 'ZATCA_ERROR') {
    super(message)
    this.name = new.target.name
    this.code = code
  }
}

interface FieldMessage {
  readonly field: string
  readonly message: string
}

export class ValidationError extends ZATCAError {
  readonly details: readonly FieldMessage[]
  readonly field: string | undefined

  constructor(message: string, details: readonly FieldMessage[] = [], field?: string) {
    super(message, 'VALIDATION_ERROR')
    this.details = details
    this.field = field
  }

  static fromFields(fields: readonly FieldMessage[]): ValidationError {
    const listed = fields.map(({ field, message }) => `${field}: ${message}`).join('; ')
    return new ValidationError(`Validation failed: ${listed}`, fields)
  }
}

export class SigningError extends ZATCAError {
  readonly operation: string

  constructor(message: string, operation = 'unknown') {
    super(message, 'SIGNING_ERROR')
    this.operation = operation
  }
}

export class CertificateError extends ZATCAError {
  constructor(message: string) {
    super(message, 'CERTIFICATE_ERROR')
  }
}

export class CSRError extends ZATCAError {
  constructor(message: string) {
    super(message, 'CSR_ERROR')
  }
}

export class XMLError extends ZATCAError {
  constructor(message: string) {
    super(message, 'XML_ERROR')
  }
}

export class APIError extends ZATCAError {
  /** 0 when no answer came: the request may then be repeated. */
  readonly statusCode: number
  /** The body of the answer: parsed JSON, or its text. */
  readonly response: unknown
  readonly zatcaErrors: readonly GatewayError[] | undefined

  constructor(
    message: string,
    statusCode: number,
    response?: unknown,
    zatcaErrors?: readonly GatewayError[],
  ) {
    super(message, 'API_ERROR')
    this.statusCode = statusCode
    this.response = response
    this.zatcaErrors = zatcaErrors
  }

  static fromResponse(statusCode: number, body: unknown): APIError {
    const errors = errorListOf(body, 'errors') ?? []
    const listed = errors.map(({ message }) => message).join('; ')
    return new APIError(listed || `API request failed with status ${statusCode}`, statusCode, body, errors)
  }
}

export class ConfigurationError extends ZATCAError {
  constructor(message: string) {
    super(message, 'CONFIGURATION_ERROR')
  }
}

export class XMLProcessingError extends ZATCAError {
  readonly operation: string

  constructor(message: string, operation = 'unknown') {
    super(message, 'XML_PROCESSING_ERROR')
    this.operation = operation
  }
}

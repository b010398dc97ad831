/** Who an invoicing device is: what goes into its certificate request. */
export interface EGSUnitInfo {
  readonly uuid: string
  /** The solution's name when absent. */
  readonly model?: string
  readonly branchName: string
  readonly branchIndustry: string
  /** A national short address or a street address. */
  readonly location: string
  readonly commonName: string
  readonly organizationName: string
  readonly countryCode: string
  readonly vatNumber: string
  /** "1000" standard invoices, "0100" simplified ones, "1100" both. */
  readonly invoiceType: string
}

/** Holds the private key and the secrets: it may only be stored encrypted. */
export interface EGSState {
  privateKey?: string
  publicKey?: string
  /** Base64 of the request's PEM. */
  csr?: string
  complianceCertificate?: string
  complianceSecret?: string
  complianceRequestId?: number
  productionCertificate?: string
  productionSecret?: string
}

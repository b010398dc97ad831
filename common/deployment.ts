// Whoever delivers the product fills these in. A link with an empty address doesn't open.

export const SUPPORT_EMAIL: string = ''

/** The tax authority's e-invoicing gateway: `https://` and its host, without the path of an environment. */
export const ZATCA_GATEWAY_URL: string = ''

/** The tax authority's portal, where a shop's owner gets a one-time password. It is only shown. */
export const ZATCA_PORTAL_ADDRESS: string = ''

export const SITE_LINKS = {
  contact: '',
  privacy: '',
  /** The newest installer, for when the automatic update fails. */
  download: '',
}

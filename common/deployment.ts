// Whoever delivers the product fills these in. A link with an empty address doesn't open.

export const SUPPORT_EMAIL: string = ''

/** The central server, to which registered devices send what happens in the shop: `https://` and its host. */
export const CENTRAL_SERVER_URL: string = ''

/** The tax authority's e-invoicing gateway: `https://` and its host, without the path of an environment. */
export const ZATCA_GATEWAY_URL: string = ''

/** The tax authority's portal, where a shop's owner gets a one-time password. It is only shown. */
export const ZATCA_PORTAL_ADDRESS: string = ''

/** The ordering platform, on which a shop opens its ordering site: `https://` and its host. */
export const ORDERING_PLATFORM_URL: string = ''

/**
 * Durable delivery hands the device's key to servers of this domain and its subdomains only. While it is empty, to
 * none but those of this machine.
 */
export const TRUSTED_DELIVERY_DOMAIN: string = ''

/** The hosting to which a shop can move: the host name alone, such as `workspace.example`. */
export const HOSTED_WORKSPACE_HOST: string = ''

/** Its hosted shops may also live on subdomains of this domain. */
export const TENANTS_PARENT_DOMAIN: string = ''

/** The folder on a web server from which installed builds keep themselves current: `https://` and its path. */
export const UPDATE_FEED_URL: string = ''

/** The public half of the Ed25519 key that signs the builds, in one line. Without it, no update is installed. */
export const UPDATE_PUBLIC_KEY: string = ''

export const SITE_LINKS = {
  contact: '',
  privacy: '',
  /** The newest installer, for when the automatic update fails. */
  download: '',
}

// Whoever delivers the product fills these in. What has no address doesn't open.

export const SUPPORT_EMAIL: string = ''

export const SITE_LINKS = {
  contact: '',
  privacy: '',
  /** The newest installer, for when the automatic update fails. */
  download: '',
}

const LONGEST = 30

/** A name for the site's address, from the shop's name. Empty when that has no Latin letters or digits. */
export const suggestSlug = (name: string): string =>
  withoutOuterDashes(
    withoutOuterDashes(
      name
        .normalize('NFKD')
        .replace(/\p{Mn}/gu, '') // é is now an e and its accent
        .toLowerCase()
        .replace(/[^a-z0-9]+/g, '-'),
    ).slice(0, LONGEST),
  )

const withoutOuterDashes = (text: string): string => text.replace(/^-|-$/g, '')

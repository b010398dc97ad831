import { plainText } from '#common/plain-text.ts'

const MAX_LENGTH = 60

/** "Apple Pay", "apple_pay" and "ApplePay" are one method. Empty if the platform names none. */
export const methodKey = (method = ''): string =>
  plainText(method)
    .replace(/[\s_-]+/g, '')
    .slice(0, MAX_LENGTH)

export type Tender = 'cash' | 'card'

export const isTender = (method: string): method is Tender => method === 'cash' || method === 'card'

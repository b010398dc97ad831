import { createHash, timingSafeEqual } from 'node:crypto'

/** Takes equally long whatever the two have in common, so that an answer's time tells nothing. */
export const isSameSecret = (offered: string, secret: string): boolean =>
  timingSafeEqual(digestOf(offered), digestOf(secret))

const digestOf = (text: string): Buffer => createHash('sha256').update(text).digest()

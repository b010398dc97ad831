import { hash, randomBytes } from 'node:crypto'

export const newToken = (): string => randomBytes(32).toString('base64url')

/** The database knows a token only by this: a copy of it opens no session. */
export const hashToken = (token: string): string => hash('sha256', token)

import { hash, randomBytes } from 'node:crypto'

export const newToken = (): string => randomBytes(32).toString('base64url')

/** Only this hash is stored, so a copy of the database reveals no usable token. */
export const hashToken = (token: string): string => hash('sha256', token)

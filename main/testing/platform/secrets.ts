import { randomUUID } from 'node:crypto'

/** Every token, key and password of the platform begins like this, so a test can look for it in files and logs. */
export const SECRET = 'platform-secret-'

export const newSecret = (): string => `${SECRET}${randomUUID()}`

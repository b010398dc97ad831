import { dirname } from 'node:path'

/** The application's folder. */
export const root = dirname(import.meta.dirname)

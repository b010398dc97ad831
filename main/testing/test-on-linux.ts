import { test } from 'vitest'

/** What the tests' Windows lacks: `openssl`, the file rights of Linux, and links, which Wine only claims to make. */
export const testOnLinux = test.skipIf(process.platform === 'win32')

import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll } from 'vitest'

const root = mkdtempSync(join(tmpdir(), 'kolvenpos-test-'))
afterAll(() => rmSync(root, { recursive: true, force: true, maxRetries: 5 }))

/** A folder of its own, gone when the tests of the file are over. */
export const temporaryFolder = (): string => mkdtempSync(join(root, 'folder-'))

/*
 * Checks the edges of what may be attached: 5 * 1024 * 1024 = 5,242,880 bytes still pass, one more
 * doesn't, and a file without a type is refused.
 */
import { expect, test } from 'vitest'
import { accounting } from '../accounting-labels.ts'
import { dialogLabels } from './dialog-labels.ts'
import { invoiceFileFault } from './invoice-file.ts'

test.each([
  ['application/pdf', 5_242_880, undefined],
  ['application/pdf', 5_242_881, accounting.fileTooBig],
  ['image/webp', 0, dialogLabels.fileEmpty],
  ['image/gif', 10, accounting.fileType],
  ['', 10, accounting.fileType],
])('a file "%s" of %i bytes', (type, size, fault) => expect(invoiceFileFault({ type, size })).toBe(fault))

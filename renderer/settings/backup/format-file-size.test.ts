/*
 * Pins the unit steps, including the last value that is still shown in bytes.
 */
import { expect, test } from 'vitest'
import { formatFileSize } from './format-file-size.ts'

test.each([
  [0, '0 B'],
  [1023, '1023 B'],
  [1536, '1.5 KB'],
  [3 * 1024 ** 2, '3.00 MB'],
  [1.85 * 1024 ** 3, '1.85 GB'],
])('%d bytes: %s', (bytes, text) => expect(formatFileSize(bytes)).toBe(text))

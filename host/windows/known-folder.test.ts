/*
 * Asks Windows itself, so the machine that runs it needs both folders, and in two different
 * places.
 */
import { existsSync } from 'node:fs'
import { expect, test } from 'vitest'
import { knownFolder } from './known-folder.ts'

test.runIf(process.platform === 'win32')('Windows says where documents and desktop are', () => {
  const folders = [knownFolder('Documents'), knownFolder('Desktop')]
  expect(folders.map(existsSync)).toEqual([true, true])
  expect(folders[0]).not.toBe(folders[1])
})

/*
 * Builds small installed versions on disk with some files left out, and checks what contentsOf and
 * missingFiles still find out about them.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { contentsOf, missingFiles } from './application-files.ts'

const FILES = ['dist/screens/index.html', 'dist/service/start.js']

/** An installed version with these of its files. */
function install(...names: readonly string[]): string {
  const folder = mkdtempSync(join(tmpdir(), 'kolven-files-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  // The folder bears the version number because contentsOf falls back to the folder's name once
  // package.json is gone.
  const version = join(folder, '1.2.3')
  for (const name of ['dist/screens', 'dist/service']) mkdirSync(join(version, name), { recursive: true })
  // FILES doesn't name package.json itself. When that is lost, the fallback list holds it alone,
  // so it is the one file reported.
  for (const name of ['installed.json', ...names])
    writeFileSync(join(version, name), JSON.stringify({ version: '1.2.3', files: FILES }))
  return version
}

test.each([
  ['nothing', ['package.json', ...FILES], []],
  ['a file', ['package.json', 'dist/service/start.js'], ['dist/screens/index.html']],
  ['the list itself', FILES, ['package.json']],
])('a version that lost %s knows its number and what is gone', async (_, there, missing) => {
  const application = install(...there)
  expect(contentsOf(application).version).toBe('1.2.3')
  expect(await missingFiles(application)).toEqual(missing)
})

/*
 * Composes a whole Windows installation in a temporary folder, then inspects the launcher's
 * header, the exact contents of the version's folder, and the text files for the path of this
 * project.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { root } from '../root.ts'
import { composeBuild } from './compose-build.ts'

/** Windows opens a console for a program of the other kind. */
const WINDOW_PROGRAM = 2

test('the Windows build starts without a console, and brings its runtime along, but nothing about the machine that built it', () => {
  const folder = temporaryFolder()
  composeBuild(folder, { system: 'win-x64', version: '1.0.0' })
  const launcher = readFileSync(join(folder, 'KOLVENPOS.exe'))
  // A Windows program keeps the offset of its PE header at 0x3c. The field for the kind of program
  // lies 92 bytes after it: 4 for the signature, 20 for the file header, and 68 into the optional
  // header.
  const header = launcher.readUInt32LE(0x3c)
  expect(launcher.toString('latin1', header, header + 2)).toBe('PE')
  expect(launcher.readUInt16LE(header + 92)).toBe(WINDOW_PROGRAM)
  expect(readdirSync(join(folder, 'versions', '1.0.0')).sort()).toEqual([
    'LICENSES.txt',
    'dist',
    'installed.json',
    'node.exe',
    'node_modules',
    'package.json',
    'resources',
  ])
  const texts = readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .filter(name => /\.(js|css|html|json|txt)$/.test(name))
    .map(name => readFileSync(join(folder, name), 'utf8'))
  expect(texts.filter(text => text.includes(root))).toEqual([])
})

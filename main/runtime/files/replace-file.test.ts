import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { setTimeout } from 'node:timers/promises'
import { expect, test } from 'vitest'
import { expectPrivate } from '#main/testing/expect-private.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { replaceFile } from './replace-file.ts'

const LENGTH = 500_000
const WRITER = `
import { flushCompileCache } from 'node:module'
import { replaceFile } from '#main/runtime/files/replace-file.ts'
flushCompileCache()
for (let n = 0; ; n++) {
  replaceFile(process.argv[1], String(n % 10).repeat(${LENGTH}))
  if (n === 1) console.log('writing')
}`

test('a process killed while it replaces a file leaves the old one or the new one', async () => {
  const folder = temporaryFolder()
  const path = join(folder, 'new', 'state.json')
  for (let round = 0; round < 25; round++) {
    const writer = spawn(process.execPath, ['--input-type=module', '-e', WRITER, path])
    await once(writer.stdout, 'data')
    await setTimeout(round / 5) // each time a little later in its work
    writer.kill('SIGKILL')
    await once(writer, 'exit')
    const content = readFileSync(path, 'utf8')
    expect(content.length).toBe(LENGTH)
    expect(content === content.charAt(0).repeat(LENGTH)).toBe(true)
  }
  replaceFile(path, 'next')
  expect(readFileSync(path, 'utf8')).toBe('next')
  expectPrivate(path)
})

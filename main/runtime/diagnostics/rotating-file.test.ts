import { readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { RotatingFile } from './rotating-file.ts'

test('a rotation that failed at its last step is finished without dropping another old file', () => {
  const path = join(temporaryFolder(), 'app.log')
  writeFileSync(path, 'full\n')
  writeFileSync(`${path}.2`, 'older\n')
  writeFileSync(`${path}.3`, 'oldest\n')
  const file = new RotatingFile(path, 5, 3)
  file.append(Buffer.from('new\n'))
  file.close()
  expect(file.paths.map(each => readFileSync(each, 'utf8'))).toEqual([
    'new\n',
    'full\n',
    'older\n',
    'oldest\n',
  ])
})

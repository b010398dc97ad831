/*
 * Starts the host twice on one data folder: the first start takes the lock and must clear
 * `print-jobs`, the second is refused and must leave it alone. So the leftover is made before the
 * first start, and the running job's folder between the two.
 */
import { existsSync, mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { expectPrivate } from '#main/testing/expect-private.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { createDesktopHost } from '../index.ts'
import { makeJobFolder } from './job-folder.ts'

// Windows couldn't remove the folder, whose lock lasts as long as this process
test.skipIf(process.platform === 'win32')(
  'what a killed process has left of its jobs goes at the next start, and a running one keeps its own',
  async () => {
    const folder = temporaryFolder()
    writeFileSync(join(folder, 'package.json'), '{ "version": "1.0.0" }')
    const start = () =>
      createDesktopHost({
        application: folder,
        arguments: [`--user-data-dir=${folder}`],
      }).requestSingleInstance()
    const left = join(folder, 'print-jobs', 'job-left')
    mkdirSync(left, { recursive: true })
    writeFileSync(join(left, 'job.pdf'), "a customer's invoice")

    expect(start()).toBe(true)
    expect(existsSync(left)).toBe(false)
    const own = await makeJobFolder(folder)
    expectPrivate(own)
    // A refused start that still cleaned up would delete the PDF of a job under way.
    expect(start()).toBe(false)
    expect(existsSync(own)).toBe(true)
  },
)

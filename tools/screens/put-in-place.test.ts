/*
 * Runs three builds in a row through `putScreensInPlace` and sets file times back between them, so
 * that a week passes at once.
 */
import { mkdirSync, readdirSync, utimesSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { putScreensInPlace, screenFiles } from './put-in-place.ts'

test('replaced files stay for a week, and only the last build is packaged', () => {
  const dist = temporaryFolder()
  const screens = join(dist, 'screens')
  const filesLeft = () => readdirSync(join(screens, 'assets')).sort()
  function build(...scripts: string[]) {
    const built = temporaryFolder()
    mkdirSync(join(built, 'assets'))
    writeFileSync(join(built, 'index.html'), '')
    // Each script gets a map, so the exact lists below also show that no map reaches `screens`.
    for (const script of scripts)
      for (const file of [script, `${script}.map`]) writeFileSync(join(built, 'assets', file), '')
    putScreensInPlace(built, dist)
  }
  const age = (script: string, days: number) => {
    const time = new Date(Date.now() - days * 24 * 60 * 60 * 1000)
    utimesSync(join(screens, 'assets', script), time, time)
  }

  build('main-1.js', 'sale.js')
  // it was in use until this moment, however old it is
  age('main-1.js', 30)
  // The next build brings `sale.js` again, so its age can't remove it.
  age('sale.js', 30)
  build('main-2.js', 'sale.js')
  expect(filesLeft()).toEqual(['main-1.js', 'main-2.js', 'sale.js'])
  expect(screenFiles(dist).sort()).toEqual(['assets/main-2.js', 'assets/sale.js', 'index.html'])

  // `main-1.js` was replaced one build ago and is now past the seven days, so it goes. `main-2.js`
  // is replaced only by this build, which sets its time to now, so it stays.
  age('main-1.js', 8)
  build('main-3.js', 'sale.js')
  expect(filesLeft()).toEqual(['main-2.js', 'main-3.js', 'sale.js'])
})

import {
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  statSync,
  utimesSync,
  writeFileSync,
} from 'node:fs'
import { dirname, join, relative } from 'node:path'

/** How long a window may stay open after a build and still find the pages that it hasn't loaded yet. */
const KEPT_MS = 7 * 24 * 60 * 60 * 1000

const PAGE = 'index.html'

/** The files of the last build. Those of earlier ones may lie among them. */
export function screenFiles(dist: string): string[] {
  const list = listIn(dist)
  return existsSync(list) ? JSON.parse(readFileSync(list, 'utf8')) : []
}

const listIn = (dist: string): string => join(dist, 'screens-files.json')

/**
 * Adds a build to `screens/`, where all names but the page's hold a hash of the content: whoever loads the page from now
 * on gets the new files, and an open window still finds its own. Source maps lie apart, since browsers and installed builds
 * must not get them.
 */
export function putScreensInPlace(built: string, dist: string): void {
  const [screens, maps] = [join(dist, 'screens'), join(dist, 'screens-maps')]
  const isMap = (file: string) => file.endsWith('.map')
  const files = filesIn(built).filter(file => !isMap(file))
  const replaced = screenFiles(dist).filter(file => !files.includes(file))

  rmSync(maps, { recursive: true, force: true })
  for (const file of filesIn(built).filter(isMap)) move(join(built, file), join(maps, file))
  for (const file of files) if (file !== PAGE) move(join(built, file), join(screens, file))
  move(join(built, PAGE), join(screens, PAGE)) // last: it names the others
  writeFileSync(`${listIn(dist)}.new`, JSON.stringify(files))
  renameSync(`${listIn(dist)}.new`, listIn(dist))

  const now = new Date()
  for (const file of filesIn(screens)) {
    const path = join(screens, file)
    if (replaced.includes(file)) utimesSync(path, now, now)
    else if (!files.includes(file) && statSync(path).mtimeMs < now.getTime() - KEPT_MS) rmSync(path)
  }
}

function move(from: string, to: string): void {
  mkdirSync(dirname(to), { recursive: true })
  renameSync(from, to)
}

const filesIn = (folder: string): string[] =>
  readdirSync(folder, { recursive: true, withFileTypes: true })
    .filter(entry => entry.isFile())
    .map(entry => relative(folder, join(entry.parentPath, entry.name)).replaceAll('\\', '/'))

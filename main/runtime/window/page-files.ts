import { readFile, stat } from 'node:fs/promises'
import { extname, resolve, sep } from 'node:path'
import type { PageFile } from '#host/desktop-host.ts'

const TYPES: Readonly<Record<string, string>> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript',
  '.mjs': 'text/javascript',
  '.css': 'text/css',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.woff2': 'font/woff2',
  '.woff': 'font/woff',
  '.ico': 'image/x-icon',
}

/** Finds a built file of the screens by its URL path; undefined if there is none or the path leaves the folder. */
export async function findPageFile(
  folder: string,
  path: string,
): Promise<{ readonly path: string; readonly type: string } | undefined> {
  const file = fileOf(resolve(folder), path)
  if (!file) return undefined
  const found = await stat(file).catch(() => undefined)
  return found?.isFile()
    ? { path: file, type: TYPES[extname(file)] ?? 'application/octet-stream' }
    : undefined
}

/** The same with its content. */
export async function readPageFile(folder: string, path: string): Promise<PageFile | undefined> {
  const file = await findPageFile(folder, path)
  return file && { body: await readFile(file.path), type: file.type }
}

function fileOf(folder: string, path: string): string | undefined {
  try {
    const file = resolve(folder, path === '/' ? 'index.html' : `.${decodeURIComponent(path)}`)
    return file.startsWith(folder + sep) ? file : undefined
  } catch {
    return undefined // not a path at all
  }
}

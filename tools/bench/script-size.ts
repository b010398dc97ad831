/*
 * Adds up what the scripts named in the built index.html weigh once compressed, with gzip as the
 * figure and brotli beside it. It reads dist/screens from disk, so the screens have to be built
 * first.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { brotliCompressSync, gzipSync } from 'node:zlib'
import { root } from '../root.ts'
import type { Figure } from './figure.ts'

const SCREENS = join(root, 'dist', 'screens')
/**
 * A tag counts only if `type="module"` or `rel="modulepreload"` is its first attribute.
 */
const ENTRY = /<(?:script type="module"|link rel="modulepreload")[^>]*(?:src|href)="([^"]+)"/g

/** The compressed size of the scripts loaded before the first render. */
export function measureEntry(): Figure {
  const page = readFileSync(join(SCREENS, 'index.html'), 'utf8')
  const scripts = [...page.matchAll(ENTRY)].map(([, path = '']) => path)
  return {
    name: 'the scripts of the first page with gzip',
    measured: kilobytes(scripts, gzipSync),
    against: kilobytes(scripts, brotliCompressSync),
    reference: 'with brotli',
    unit: 'KB',
    aim: { value: 200 },
  }
}

/** Takes URL paths; each script is compressed separately. */
export function kilobytes(scripts: readonly string[], compress: (script: Buffer) => Buffer): number {
  // `join` keeps a path with a leading slash inside SCREENS: `/a.js` becomes `dist/screens/a.js`.
  const sizes = scripts.map(path => compress(readFileSync(join(SCREENS, path))).length)
  return sizes.reduce((sum, size) => sum + size, 0) / 1000
}

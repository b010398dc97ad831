/*
 * Adds up the compressed size of the scripts that the built index.html names as module script or
 * modulepreload, with gzip as the measured value and brotli as the baseline.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { brotliCompressSync, gzipSync } from 'node:zlib'
import { root } from '../root.ts'
import type { Figure } from './figure.ts'

/** The scripts that the page loads before it first draws anything, compressed as a server would send them. */
export function measureEntry(): Figure {
  const screens = join(root, 'dist', 'screens')
  const page = readFileSync(join(screens, 'index.html'), 'utf8')
  const entry = [
    ...page.matchAll(/<(?:script type="module"|link rel="modulepreload")[^>]*(?:src|href)="([^"]+)"/g),
  ]
  const scripts = entry.map(([, path = '']) => readFileSync(join(screens, path)))
  // Each script is compressed by itself and a kilobyte is 1000 bytes, so results of 120,000 and
  // 50,000 bytes make 170 KB.
  const kilobytes = (compress: (script: Buffer) => Buffer) =>
    scripts.reduce((sum, script) => sum + compress(script).length, 0) / 1000
  return {
    name: 'the scripts of the first page with gzip',
    measured: kilobytes(gzipSync),
    against: kilobytes(brotliCompressSync),
    reference: 'with brotli',
    unit: 'KB',
    aim: { value: 200 },
  }
}

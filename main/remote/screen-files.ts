/*
 * Serves a file from one folder over HTTP: the request's target becomes a path, which must lie
 * inside the folder and name a file, and is then streamed. These checks come before the headers
 * are written, so a refusal can still get its own status.
 */
import { createReadStream } from 'node:fs'
import { stat } from 'node:fs/promises'
import type { ServerResponse } from 'node:http'
import { extname, resolve, sep } from 'node:path'
import { pipeline } from 'node:stream/promises'
import { buildRendererContentSecurityPolicy } from '#main/runtime/index.ts'
import { WebRefusal } from './web-refusal.ts'

const CONTENT_TYPES: Readonly<Record<string, string>> = {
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

/** Sends one of the screens' built files, or refuses a path that names none. */
export async function sendScreenFile(
  response: ServerResponse,
  folder: string,
  target: string,
  headersOnly: boolean,
): Promise<void> {
  const file = fileOf(resolve(folder), target)
  if (!file || !(await isFile(file))) throw new WebRefusal(404, 'NOT_FOUND')
  response.writeHead(200, {
    'Content-Type': CONTENT_TYPES[extname(file)] ?? 'application/octet-stream',
    'Content-Security-Policy': buildRendererContentSecurityPolicy(false),
    'Cache-Control': 'no-cache',
  })
  if (headersOnly) response.end()
  else await pipeline(createReadStream(file), response)
}

function fileOf(folder: string, target: string): string | undefined {
  try {
    // Decoding comes before resolve, so encoded dots and slashes are resolved too. A broken escape
    // such as %zz throws and ends in the catch.
    const path = decodeURIComponent(new URL(target, 'https://workspace').pathname)
    // The pathname starts with a slash, so without the dot resolve would drop the folder.
    const file = resolve(folder, path === '/' ? 'index.html' : `.${path}`)
    // The separator keeps a folder named ui from matching a neighbour named ui-old.
    return file.startsWith(folder + sep) ? file : undefined
  } catch {
    return undefined // not a path at all
  }
}

/**
 * A stat that fails, as for a missing file, counts as no file, so the caller answers 404.
 */
const isFile = (path: string): Promise<boolean> =>
  stat(path).then(
    found => found.isFile(),
    () => false,
  )

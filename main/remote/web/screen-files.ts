/*
 * Turns a request target into a file of the given folder and streams it, or throws before any
 * header is written, so that the caller can still answer with an error.
 */
import { createReadStream } from 'node:fs'
import type { ServerResponse } from 'node:http'
import { pipeline } from 'node:stream/promises'
import { buildRendererContentSecurityPolicy, findPageFile } from '#main/runtime/index.ts'
import { WebRefusal } from './web-refusal.ts'

/** Sends one of the screens' built files, or refuses a path that names none. */
export async function sendScreenFile(
  response: ServerResponse,
  folder: string,
  target: string,
  headersOnly: boolean,
): Promise<void> {
  // The base is there only to make a bare path parse: `/?lang=ar` gives `/`. For `//` the result
  // is null, which ends in the 404.
  const path = URL.parse(target, 'https://workspace')?.pathname
  const file = path && (await findPageFile(folder, path))
  if (!file) throw new WebRefusal(404, 'NOT_FOUND')
  response.writeHead(200, {
    'Content-Type': file.type,
    'Content-Security-Policy': buildRendererContentSecurityPolicy(false),
    'Cache-Control': 'no-cache',
  })
  if (headersOnly) response.end()
  else await pipeline(createReadStream(file.path), response)
}

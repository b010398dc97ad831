import type { IncomingMessage } from 'node:http'
import { type WebCall, webCallSchema } from '#contract/web-call.ts'
import { WebRefusal } from './web-refusal.ts'

const BYTES_WITH_SESSION = 30 * 1024 * 1024
const BYTES_WITHOUT_SESSION = 64 * 1024
// a large call is one long text, such as a file; 30 MB of brackets would block `JSON.parse` for ten seconds
const MAX_VALUES = 250_000
const MAX_LEVELS = 32

/** Reads the call that a browser has posted. `hasSession` is checked before a body that may be large is read. */
export async function readWebCall(request: IncomingMessage, hasSession: () => boolean): Promise<WebCall> {
  const announced = Number(request.headers['content-length']) // NaN for a chunked body
  const isSmall = announced <= BYTES_WITHOUT_SESSION
  const limit = !isSmall && hasSession() ? BYTES_WITH_SESSION : BYTES_WITHOUT_SESSION
  if (announced > limit) throw tooLarge()
  const body = await readBody(request, limit)
  if (isTooComplex(body)) throw badRequest()
  try {
    return webCallSchema.parse(JSON.parse(body))
  } catch {
    throw badRequest()
  }
}

/** Fails as soon as the body is longer than allowed. */
export async function readBody(request: IncomingMessage, limit: number): Promise<string> {
  const chunks: Buffer[] = []
  let size = 0
  // keep the socket open, so that a refusal can still be sent
  for await (const chunk of request.iterator({ destroyOnReturn: false })) {
    size += chunk.length
    if (size > limit) throw tooLarge()
    chunks.push(chunk)
  }
  return Buffer.concat(chunks).toString()
}

/** Counts brackets and commas outside strings; whether the text is valid JSON is left to the parser. */
function isTooComplex(json: string): boolean {
  let levels = 0
  let values = 0
  let inString = false
  for (let at = 0; at < json.length; at++) {
    const character = json[at]
    if (character === '"') inString = !inString
    else if (inString) {
      if (character === '\\') at++
    } else if (character === ',') values++
    else if (character === ']' || character === '}') levels--
    else if (character === '[' || character === '{') {
      values++
      levels++
    }
    if (levels > MAX_LEVELS || values > MAX_VALUES) return true
  }
  return false
}

const tooLarge = () => new WebRefusal(413, 'BODY_TOO_LARGE')
const badRequest = () => new WebRefusal(400, 'BAD_REQUEST')

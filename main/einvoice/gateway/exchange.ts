import { APIError } from '../errors.ts'
import { fail, type Result, reasonOf, succeed } from '../result.ts'

/** A cleared invoice of 500 lines is about half a megabyte. */
const MAX_ANSWER = 16 * 1024 * 1024

interface Exchange {
  readonly method: string
  readonly url: string
  readonly headers: Readonly<Record<string, string>>
  readonly body: unknown
  readonly timeoutMs: number
}

interface Answer {
  readonly status: number
  /** Parsed JSON, or the text when it is none. */
  readonly body: unknown
}

/** One request and its answer, whatever the status. It fails only when no whole answer came. */
export async function exchange({
  method,
  url,
  headers,
  body,
  timeoutMs,
}: Exchange): Promise<Result<Answer, APIError>> {
  // not imported: an import of node:http loads all of fetch at the start, 5 MB in a shop that sends nothing
  const { validateHeaderValue } = process.getBuiltinModule('node:http')
  const signal = AbortSignal.timeout(timeoutMs)
  try {
    // fetch would quote a bad value in its message, and the value may be a one-time password
    for (const [name, value] of Object.entries(headers)) validateHeaderValue(name, value)
    // a redirect would hand the invoice or the one-time password to whoever it names
    const response = await fetch(url, {
      method,
      headers,
      body: JSON.stringify(body),
      redirect: 'manual',
      signal,
    })
    return succeed({ status: response.status, body: jsonOrText(await readText(response)) })
  } catch (thrown) {
    // fetch itself says only "fetch failed"
    const reason = reasonOf(thrown instanceof Error ? thrown.cause : undefined, reasonOf(thrown))
    return fail(
      new APIError(signal.aborted ? `Request timed out after ${timeoutMs}ms` : `Network error: ${reason}`, 0),
    )
  }
}

async function readText(response: Response): Promise<string> {
  const chunks: Uint8Array[] = []
  let size = 0
  for await (const chunk of response.body ?? []) {
    size += chunk.length
    if (size > MAX_ANSWER) throw new RangeError(`the answer is longer than ${MAX_ANSWER} bytes`)
    chunks.push(chunk)
  }
  return new TextDecoder().decode(Buffer.concat(chunks))
}

function jsonOrText(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return text
  }
}

import type { ServerResponse } from 'node:http'
import { Readable } from 'node:stream'
import { setTimeout } from 'node:timers/promises'
import type { Answer } from './answer.ts'

/** The faults that a test can make any of our servers simulate. */
export type Fault =
  /** Any answer, without looking at the request. */
  | ({ readonly kind: 'answer' } & Answer)
  /** The request is carried out, and its answer changed. */
  | { readonly kind: 'alter'; readonly change: (answer: Answer) => Answer }
  | { readonly kind: 'rubbish'; readonly content: string | Uint8Array; readonly status?: number }
  | { readonly kind: 'redirect'; readonly to: string; readonly status?: number }
  | { readonly kind: 'slow'; readonly ms: number }
  /** Nothing at all; a closed connection; an answer that stops halfway; one that never stops. */
  | { readonly kind: 'silence' | 'hang-up' | 'stall' | 'flood' }
  /** The request is carried out, and the connection closes before the answer. */
  | { readonly kind: 'lose-answer' }

export async function respond(
  response: ServerResponse,
  fault: Fault | undefined,
  duty: () => Answer,
): Promise<unknown> {
  const send = ({ status, headers, body, page }: Answer) =>
    response
      .writeHead(status, {
        'Content-Type': page ? 'text/html; charset=utf-8' : 'application/json',
        ...headers,
      })
      .end(page ?? JSON.stringify(body))
  switch (fault?.kind) {
    case 'answer':
      return send(fault)
    case 'alter':
      return send(fault.change(duty()))
    case 'rubbish':
      return response.writeHead(fault.status ?? 200).end(fault.content)
    case 'redirect':
      return response.writeHead(fault.status ?? 307, { Location: fault.to }).end()
    case 'slow':
      await setTimeout(fault.ms, undefined, { ref: false })
      return send(duty())
    case 'silence':
      return
    case 'hang-up':
      return response.destroy()
    case 'stall':
      return response.writeHead(200).write('{')
    case 'flood':
      return Readable.from(endlessly(Buffer.alloc(65_536, ' '))).pipe(response)
    case 'lose-answer':
      duty()
      return response.destroy()
    default:
      // no fault, or one of the server's own that changes what its duty answers
      return send(duty())
  }
}

function* endlessly(chunk: Buffer): Generator<Buffer> {
  for (;;) yield chunk
}

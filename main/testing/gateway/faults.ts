import type { ServerResponse } from 'node:http'
import { Readable } from 'node:stream'
import { setTimeout } from 'node:timers/promises'
import type { Answer, Finding } from './answers.ts'
import type { CertificateFlaws } from './certificate-authority.ts'

/** The faults that a test can make the gateway simulate. */
export type Fault =
  /** Any status with any JSON, without looking at the request. */
  | ({ readonly kind: 'answer' } & Answer)
  | { readonly kind: 'rubbish'; readonly content: string | Uint8Array; readonly status?: number }
  | { readonly kind: 'redirect'; readonly to: string; readonly status?: number }
  | { readonly kind: 'slow'; readonly ms: number }
  | { readonly kind: 'warn'; readonly warnings: readonly Finding[] }
  | ({ readonly kind: 'flawed-certificate' } & CertificateFlaws)
  /** Nothing at all; a closed connection; an answer that stops halfway; one that never stops. */
  | { readonly kind: 'silence' | 'hang-up' | 'stall' | 'flood' }
  /** The request is carried out, and the connection closes before the answer. */
  | { readonly kind: 'lose-answer' }

export async function respond(
  response: ServerResponse,
  fault: Fault | undefined,
  duty: () => Answer,
): Promise<unknown> {
  const send = ({ status, body }: Answer) =>
    response.writeHead(status, { 'Content-Type': 'application/json' }).end(JSON.stringify(body))
  switch (fault?.kind) {
    case undefined:
    case 'warn':
    case 'flawed-certificate':
      return send(duty())
    case 'answer':
      return send(fault)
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
      return response.writeHead(200).write('{"validationResults":')
    case 'flood':
      return Readable.from(endlessly(Buffer.alloc(65_536, ' '))).pipe(response)
    case 'lose-answer':
      duty()
      return response.destroy()
    default:
      return fault satisfies never
  }
}

function* endlessly(chunk: Buffer): Generator<Buffer> {
  for (;;) yield chunk
}

import { readFile } from 'node:fs/promises'
import { createRequire } from 'node:module'
import type { ProtocolSession } from '../protocol-client.ts'

/** An empty page, into which a document is then written. */
export const EMPTY_PAGE = 'https://paper.kolvenpos.localhost/'
/** Draws finished PDFs. As a site of its own it has a process of its own, and doesn't wait for the next document's page. */
export const DRAWING_PAGE = 'https://kolvenpos-drawing.localhost/'

/** Within node_modules. An installed build for Windows brings these along. */
export const PDF_LIBRARY_FILES = ['pdf.min.mjs', 'pdf.worker.min.mjs'].map(
  name => `pdfjs-dist/legacy/build/${name}`,
)

interface Answer {
  readonly type: 'text/html' | 'text/javascript'
  readonly policy: string
  readonly body: () => string | Promise<string>
}

const ANSWERS: Readonly<Record<string, Answer>> = {
  [EMPTY_PAGE]: {
    type: 'text/html',
    // `sandbox` also stops a meta refresh. A document's own policy can only add to this one.
    policy: "sandbox; default-src 'none'; style-src 'unsafe-inline'; img-src data:; font-src data:",
    body: () => '',
  },
  [DRAWING_PAGE]: {
    type: 'text/html',
    policy: "default-src 'none'; script-src 'self'",
    body: () => PDF_LIBRARY_FILES.map(file => `<script type="module" src="/${file}"></script>`).join(''),
  },
  ...Object.fromEntries(
    PDF_LIBRARY_FILES.map(file => [
      DRAWING_PAGE + file,
      {
        type: 'text/javascript',
        policy: "default-src 'none'",
        body: () => readFile(createRequire(import.meta.url).resolve(file), 'utf8'),
      },
    ]),
  ),
}

/** The hidden browser's tabs get these pages and nothing else, whatever they ask for. */
export function answerOnlyOwnPages(browser: ProtocolSession): void {
  async function answer(requestId: string, { type, policy, body }: Answer): Promise<void> {
    const responseHeaders = [
      { name: 'Content-Type', value: `${type}; charset=utf-8` },
      { name: 'Content-Security-Policy', value: policy },
    ]
    const bytes = Buffer.from(await body()).toString('base64')
    browser.tell('Fetch.fulfillRequest', { requestId, responseCode: 200, responseHeaders, body: bytes })
  }
  const refuse = (requestId: string) =>
    browser.tell('Fetch.failRequest', { requestId, errorReason: 'BlockedByClient' })

  browser.on('Fetch.requestPaused', ({ requestId, request }) => {
    const known = Object.hasOwn(ANSWERS, request.url) ? ANSWERS[request.url] : undefined
    if (known) answer(requestId, known).catch(() => refuse(requestId))
    else refuse(requestId)
  })
  browser.tell('Fetch.enable', { patterns: [{ urlPattern: '*' }] })
}

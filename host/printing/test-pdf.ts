import { execFileSync } from 'node:child_process'

const MM_PER_POINT = 25.4 / 72

interface PdfPage {
  readonly widthMm: number
  readonly heightMm: number
  /** Its words, with a blank between them. */
  readonly text: string
  /** The white below the last word. */
  readonly tailMm: number
}

const poppler = (program: string, pdf: Uint8Array, ...args: string[]): string =>
  execFileSync(program, args, { input: pdf, encoding: 'utf8', maxBuffer: Infinity, stdio: 'pipe' })

/** The pages as Poppler reads them, in whole millimetres. */
export function pagesOf(pdf: Uint8Array): PdfPage[] {
  const [, ...pages] = poppler('pdftotext', pdf, '-bbox', '-', '-').split('<page ')
  return pages.map(page => {
    const [, width, height] = /^width="(.*?)" height="(.*?)"/.exec(page) ?? []
    const words = [...page.matchAll(/yMax="(.*?)">(.*?)<\/word>/g)]
    const bottom = Math.max(0, ...words.map(([, yMax]) => Number(yMax)))
    return {
      widthMm: Math.round(Number(width) * MM_PER_POINT),
      heightMm: Math.round(Number(height) * MM_PER_POINT),
      text: words.map(([, , word]) => word).join(' '),
      tailMm: Math.round((Number(height) - bottom) * MM_PER_POINT),
    }
  })
}

/** The first printed line that holds the text, in reading order. */
export const lineWith = (text: string, pdf: Uint8Array): string | undefined =>
  poppler('pdftotext', pdf, '-layout', '-', '-')
    .split('\n')
    .find(line => line.includes(text))

/** The names of the fonts in use, each once. */
export const fontsOf = (pdf: Uint8Array): string[] =>
  [...new Set(poppler('pdffonts', pdf, '-').match(/(?<=^[A-Z]{6}\+)\S+/gm))].toSorted()

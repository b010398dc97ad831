/*
 * Turns sample documents into the PDF that the host would send to a printer, and a PDF into
 * pictures. print builds the HTML of a layout and hands it to printHtml, which runs the host's
 * printing with an execute function that reads the job's file instead of starting a program. For
 * as long as the printer is open, the whole process uses another font configuration, so it has to
 * be disposed of.
 */
import { execFile } from 'node:child_process'
import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { buildCafeInvoice } from '#common/documents/cafe-invoice.ts'
import { buildRetailInvoice } from '#common/documents/retail-invoice.ts'
import { type DocumentChanges, testDocument } from '#common/documents/test-documents.ts'
import type { Direction } from '#common/label.ts'
import { openTestPrinting } from '#host/printing/test-printing.ts'
import { thisSystem } from '#host/this-system.ts'

const LAYOUTS = { retail: buildRetailInvoice, cafe: buildCafeInvoice }
export const ROLL_DPI = 203

export interface SampleJob {
  readonly layout: keyof typeof LAYOUTS
  readonly sample: DocumentChanges
  /** A roll's width in millimetres, or A4. */
  readonly paper: 58 | 80 | 'a4'
  readonly direction: Direction
}

/**
 * Includes the system's configuration first and then rejects the fonts that cover Arabic, so the
 * others stay available.
 */
const WITHOUT_ARABIC = `<?xml version="1.0"?>
<fontconfig>
  <include>/etc/fonts/fonts.conf</include>
  <selectfont><rejectfont><pattern><patelt name="lang"><string>ar</string></patelt></pattern></rejectfont></selectfont>
</fontconfig>`

/** Prints samples, one at a time, through the host on a Linux without Arabic fonts, and keeps what `lp` would get. */
export function openSamplePrinter() {
  // Carries the job from execute to printHtml. Two jobs at the same time could receive each
  // other's bytes.
  let printed = Buffer.alloc(0)
  const printing = openTestPrinting({
    ...thisSystem,
    async execute({ args }) {
      // The file to print is the last argument. It is read before success is reported, so nothing
      // depends on how long the host keeps it.
      printed = readFileSync(args.at(-1) ?? '')
      return { status: 0, stdout: '', stderr: '' }
    },
  })
  const fontsBefore = process.env.FONTCONFIG_FILE
  // The path lies in the folder of the opened printing, and processes started from now on inherit
  // the variable.
  process.env.FONTCONFIG_FILE = join(printing.userData, 'fonts.conf')
  writeFileSync(process.env.FONTCONFIG_FILE, WITHOUT_ARABIC)

  async function printHtml(html: string, paper: SampleJob['paper']): Promise<Buffer> {
    const sheet = paper === 'a4' ? paper : { rollWidthMm: paper }
    await printing.print({ html }, { printerName: 'Samples', copies: 1, paper: sheet })
    return printed
  }

  return {
    printHtml,
    async print({ layout, sample, paper, direction }: SampleJob): Promise<Buffer> {
      const form = paper === 'a4' ? { format: paper } : { paperWidthMm: paper }
      return printHtml(LAYOUTS[layout](testDocument({ ...sample, ...form, direction })), paper)
    },
    /** A PNG for each page; "mono" has one bit for each dot, as a roll printer has. */
    async picturesOf(pdf: Buffer, dpi: number, colours: 'mono' | 'colour'): Promise<Buffer[]> {
      // A fresh folder for each call keeps the pages of different jobs apart.
      const folder = mkdtempSync(join(printing.temporary, 'pages-'))
      writeFileSync(join(folder, 'job.pdf'), pdf)
      const args = ['-png', '-r', String(dpi), ...(colours === 'mono' ? ['-mono'] : []), 'job.pdf', 'page']
      await promisify(execFile)('pdftoppm', args, { cwd: folder })
      const names = readdirSync(folder).filter(name => name.endsWith('.png'))
      // pdftoppm pads page numbers to equal length, so the order of the names is the order of the
      // pages.
      const pictures = names.toSorted().map(name => readFileSync(join(folder, name)))
      rmSync(folder, { recursive: true })
      return pictures
    },
    async [Symbol.asyncDispose]() {
      // Assigning undefined to an environment variable would store the text "undefined", so it is
      // deleted instead.
      if (fontsBefore === undefined) delete process.env.FONTCONFIG_FILE
      else process.env.FONTCONFIG_FILE = fontsBefore
      await printing[Symbol.asyncDispose]()
    },
  }
}

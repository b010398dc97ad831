import { mkdtemp, readFile } from 'node:fs/promises'
import { basename, join } from 'node:path'
import type {
  FolderRequest,
  HostDialogs,
  HostPrinting,
  PaperSource,
  PdfLayout,
  PrintJob,
  SaveFileRequest,
  SystemPrinter,
} from '#host/desktop-host.ts'
import { temporaryFolder } from './temporary-folder.ts'

interface Script {
  printers: SystemPrinter[]
  /** The user's answer in the save dialog; null cancels. At first: the proposed name, in `folder`. */
  chooseFile: (request: SaveFileRequest) => string | null
  /** The same in the folder dialog. At first: `folder`. */
  chooseFolder: (request: FolderRequest) => string | null
  /** Thrown by every print job, and by every PDF after its first piece. */
  failure?: Error
}

/** What a test PDF begins with. The HTML of its page follows. */
export const PDF_START = '%PDF-'

/** Printers and file dialogs that do what `script` says, and keep what they were given. */
export function testPaper() {
  const folder = temporaryFolder()
  const script: Script = {
    printers: [],
    chooseFile: ({ proposed }) => join(folder, basename(proposed)),
    chooseFolder: () => folder,
  }
  const printed: (PrintJob & { html: string })[] = []
  const rendered: (PdfLayout & { html: string })[] = []
  const saveDialogs: SaveFileRequest[] = []

  const temporary = temporaryFolder()
  const printing: HostPrinting = {
    makeJobFolder: () => mkdtemp(join(temporary, 'job-')),
    listPrinters: async () => script.printers,
    async print(page, job) {
      if (script.failure) throw script.failure
      printed.push({ ...job, html: await htmlOf(page) })
    },
    async *renderPdf(page, layout) {
      const html = await htmlOf(page)
      rendered.push({ ...layout, html })
      yield Buffer.from(PDF_START)
      if (script.failure) throw script.failure
      yield Buffer.from(html)
    },
  }
  const dialogs: Pick<HostDialogs, 'saveFile' | 'chooseFolder'> = {
    chooseFolder: async request => script.chooseFolder(request),
    async saveFile(request) {
      saveDialogs.push(request)
      return script.chooseFile(request)
    },
  }
  const host = { printing, dialogs, temporaryFolder: temporary }
  return { host, script, folder, printed, rendered, saveDialogs }
}

const htmlOf = async (page: PaperSource): Promise<string> =>
  'html' in page ? page.html : readFile(page.file, 'utf8')

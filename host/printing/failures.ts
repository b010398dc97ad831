import { HostFailure } from '../desktop-host.ts'

export const printFailures = {
  noBrowser: 'Install Chromium, Chrome or Edge: documents are laid out with one of them.',
  notLaidOut: 'The document could not be laid out. Try again.',
  layoutTooSlow: 'Laying out the document took too long.',
  noService: 'The printing service of this machine is not running.',
  unreachable:
    'The printer "{detail}" cannot be reached: the printing service of this machine is not running.',
  noPrinters: 'No printer is installed on this machine.',
  printerMissing: 'The printer "{detail}" was not found. Choose another one in the printer settings.',
  refused: 'The system did not take the print job: {detail}',
  noAnswer: 'The printing service of this machine did not answer in time.',
  cancelled: 'Printing was cancelled.',
}

/** `detail` fills the sentence's place for a name or for the system's own words. */
export const printFailure = (
  reason: keyof typeof printFailures,
  { detail = '', cause }: { readonly detail?: string; readonly cause?: unknown } = {},
): HostFailure => new HostFailure(printFailures[reason].split('{detail}').join(detail), { cause })

/** For a step of the browser: what the user can't know or change is only the cause. */
export function notLaidOut(cause: unknown): never {
  throw cause instanceof HostFailure ? cause : printFailure('notLaidOut', { cause })
}

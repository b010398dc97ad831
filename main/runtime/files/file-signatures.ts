const SIGNATURES = {
  'application/pdf': (start: string) => start.startsWith('%PDF-'),
  'image/png': (start: string) => start.startsWith('\x89PNG\r\n\x1a\n'),
  'image/jpeg': (start: string) => start.startsWith('\xff\xd8\xff'),
  'image/webp': (start: string) => start.startsWith('RIFF') && start.slice(8) === 'WEBP',
}

/** Whether a file is of this type, by its first 12 bytes. */
export const hasSignatureOf = (type: keyof typeof SIGNATURES, file: Buffer): boolean =>
  SIGNATURES[type](file.toString('latin1', 0, 12))

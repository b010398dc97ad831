import { textAt, WindowsError, windowsLibrary } from './calls.ts'

const shell32 = windowsLibrary('shell32.dll', {
  SHGetKnownFolderPath: { arguments: ['pointer', 'uint32', 'pointer', 'pointer'], return: 'int32' },
})

/** The identifiers of Windows, in its own order of bytes. */
const IDENTIFIERS = {
  Documents: 'd09ad3fd8f23af46adb46c85480369c7',
  Desktop: '3accbfb42cdb4c42b0297fe99a87c641',
}

/** A folder on a server that is switched off would be waited for. */
const DONT_LOOK_AT_IT = 0x4000

/** Where the folder really is: it may be redirected to a cloud drive or a server. */
export function knownFolder(name: keyof typeof IDENTIFIERS): string {
  const address = Buffer.alloc(8)
  const identifier = Buffer.from(IDENTIFIERS[name], 'hex')
  const result = shell32().SHGetKnownFolderPath(identifier, DONT_LOOK_AT_IT, null, address)
  if (result !== 0) throw new WindowsError('SHGetKnownFolderPath', result)
  return textAt(address.readBigUInt64LE()) // freed with the process
}

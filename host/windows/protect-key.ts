/*
 * Passes bytes through one of two Windows calls that take the same arguments, so `convert` serves
 * both directions. Input and output are records of a length and a pointer.
 */
import { bytesAt, structure, WindowsError, windowsLibrary } from './calls.ts'

const call = {
  arguments: ['pointer', 'pointer', 'pointer', 'pointer', 'pointer', 'uint32', 'pointer'],
  return: 'int32',
} as const
const crypt32 = windowsLibrary('crypt32.dll', { CryptProtectData: call, CryptUnprotectData: call })
const kernel32 = windowsLibrary('kernel32.dll', { LocalFree: { arguments: ['pointer'], return: 'pointer' } })

const NO_DIALOG = 1

/** Encrypts for the signed-in user of this computer. */
export const protectForUser = (data: Buffer): Buffer => convert('CryptProtectData', data)

export const unprotectForUser = (secret: Buffer): Buffer => convert('CryptUnprotectData', secret)

function convert(operation: 'CryptProtectData' | 'CryptUnprotectData', data: Buffer): Buffer {
  const output = structure([
    ['u32', 0],
    ['pointer', null],
  ])
  const input = structure([
    ['u32', data.length],
    ['pointer', data],
  ])
  // With this flag the call fails where it would otherwise have to ask the user something.
  if (!crypt32()[operation](input, null, null, null, null, NO_DIALOG, output))
    throw new WindowsError(operation)
  // The length takes 4 bytes, but a 64-bit pointer is aligned to 8. Windows allocated this memory,
  // and the caller has to free it.
  const address = output.readBigUInt64LE(8)
  try {
    return bytesAt(address, output.readUInt32LE())
  } finally {
    kernel32().LocalFree(address)
  }
}

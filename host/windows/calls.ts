import type {
  DynamicLibrary,
  FunctionDefinitions,
  FunctionSignature,
  WrappedFunctionsFromDefinitions,
} from 'node:ffi'
import { win32 } from 'node:path'

// Loaded at the first call: it prints a warning, and Linux never needs it.
const ffi = () => process.getBuiltinModule('node:ffi')

/** A library of Windows, loaded when the returned function is first called. */
export function windowsLibrary<const Definitions extends FunctionDefinitions>(
  file: string,
  definitions: Definitions,
  { byName = false } = {},
): () => WrappedFunctionsFromDefinitions<Definitions> {
  let functions: WrappedFunctionsFromDefinitions<Definitions> | undefined
  return () => {
    if (functions) return functions
    functions = ffi().dlopen(byName ? file : systemFile(file), definitions).functions
    // loaded only after a failed call, it would overwrite the reason
    kernel32()
    return functions
  }
}

/** The address of a function that Windows calls during a call of ours. It is never freed: a process has one or two. */
export const windowsCallback = <const Signature extends FunctionSignature>(
  signature: Signature,
  callback: Parameters<typeof DynamicLibrary.prototype.registerCallback<Signature>>[1],
): bigint => new (ffi().DynamicLibrary)(systemFile('kernel32.dll')).registerCallback(signature, callback)

/** The full path: a bare name could be taken from another folder. */
const systemFile = (file: string): string =>
  win32.join(process.env.SystemRoot || 'C:\\Windows', 'System32', file)

const kernel32 = windowsLibrary('kernel32.dll', {
  GetLastError: { return: 'uint32' },
  FormatMessageW: {
    arguments: ['uint32', 'pointer', 'uint32', 'uint32', 'pointer', 'uint32', 'pointer'],
    return: 'uint32',
  },
  lstrlenW: { arguments: ['pointer'], return: 'int32' },
})

/** A text as Windows takes it: UTF-16 with a zero at its end. */
export function wideText(text: string): Buffer {
  if (text.includes('\0')) throw new Error('A text for Windows holds a NUL character.')
  return Buffer.from(`${text}\0`, 'utf16le')
}

/** The text that Windows has written into our bytes. */
export const textIn = (bytes: Buffer): string => bytes.toString('utf16le').split('\0', 1)[0] ?? ''

/** The text that Windows keeps at this address. */
export function textAt(address: bigint): string {
  return address === 0n ? '' : bytesAt(address, kernel32().lstrlenW(address) * 2).toString('utf16le')
}

/** A copy of the bytes that Windows keeps at this address. */
export const bytesAt = (address: bigint, length: number): Buffer =>
  length === 0 ? Buffer.alloc(0) : ffi().toBuffer(address, length)

const sizes = { u16: 2, u32: 4, i32: 4, pointer: 8 }
type Field = readonly ['u16' | 'u32' | 'i32', number] | readonly ['pointer', Buffer | bigint | null]

/** What a structure points to must live as long as the structure itself. */
const pointedTo = new WeakMap<Buffer, unknown>()

/** The bytes of a C structure. `packing` is the largest alignment of a field. */
export function structure(fields: readonly Field[], packing = 8): Buffer {
  const aligned = (offset: number, size: number) => {
    const alignment = Math.min(size, packing)
    return Math.ceil(offset / alignment) * alignment
  }
  const bytes = Buffer.alloc(aligned(fields.length * 8, 8))
  let end = 0
  for (const [kind, value] of fields) {
    const offset = aligned(end, sizes[kind])
    if (kind === 'pointer') bytes.writeBigUInt64LE(addressOf(value), offset)
    else if (kind === 'u16') bytes.writeUInt16LE(value, offset)
    else if (kind === 'u32') bytes.writeUInt32LE(value, offset)
    else bytes.writeInt32LE(value, offset)
    end = offset + sizes[kind]
  }
  const largest = Math.max(...fields.map(([kind]) => sizes[kind]))
  const whole = bytes.subarray(0, aligned(end, largest))
  pointedTo.set(whole, fields)
  return whole
}

function addressOf(value: Buffer | bigint | null): bigint {
  if (typeof value === 'bigint') return value
  return value ? ffi().getRawPointer(value) : 0n
}

/** A call that Windows refused, in its own words. */
export class WindowsError extends Error {
  override readonly name = 'WindowsError'
  readonly code: number

  /** Make it right after the call: the next one overwrites the last error. */
  constructor(call: string, code = kernel32().GetLastError()) {
    super(`${reasonOf(code >>> 0)} (${call}, ${code})`) // some calls answer with a negative code
    this.code = code
  }
}

const FROM_SYSTEM = 0x1000
const IGNORE_INSERTS = 0x200

function reasonOf(code: number): string {
  const text = Buffer.alloc(2000)
  const flags = FROM_SYSTEM | IGNORE_INSERTS
  const length = kernel32().FormatMessageW(flags, null, code, 0, text, text.length / 2, null)
  return text.toString('utf16le', 0, length * 2).trim() || 'Windows gave no reason.'
}

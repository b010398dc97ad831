const END_OF_DIRECTORY = Buffer.from('504b0506', 'hex')
const ENTRY_LENGTH = 46
const SEE_ZIP64 = 0xffff_ffff
const ZIP64_FIELD = 1

/** The size of all files in a zip archive, as its directory gives it. Throws where the directory is damaged. */
export function unpackedSize(zip: Buffer): number {
  const end = zip.lastIndexOf(END_OF_DIRECTORY)
  if (end < 0) throw new RangeError('The archive has no directory')
  let total = 0
  let entry = zip.readUInt32LE(end + 16)
  for (let left = zip.readUInt16LE(end + 8); left > 0; left--) {
    const size = zip.readUInt32LE(entry + 24)
    const fieldsStart = entry + ENTRY_LENGTH + zip.readUInt16LE(entry + 28)
    const fieldsEnd = fieldsStart + zip.readUInt16LE(entry + 30)
    total += size === SEE_ZIP64 ? zip64Size(zip.subarray(fieldsStart, fieldsEnd)) : size
    entry = fieldsEnd + zip.readUInt16LE(entry + 32) // the entry's comment
  }
  return total
}

/** Reads the size from the ZIP64 extra field, which some programs use even for small files. */
function zip64Size(fields: Buffer): number {
  let at = 0
  while (fields.readUInt16LE(at) !== ZIP64_FIELD) at += 4 + fields.readUInt16LE(at + 2)
  return Number(fields.readBigUInt64LE(at + 4))
}

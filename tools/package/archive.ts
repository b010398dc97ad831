import { createWriteStream, readdirSync, statSync } from 'node:fs'
import { join, sep } from 'node:path'
import { pipeline } from 'node:stream/promises'
import { ZipFile } from 'yazl'

/** Packs an installation into the archive that a shop downloads and unpacks. */
export async function archive(installation: string, file: string): Promise<void> {
  const zip = new ZipFile()
  const files = readdirSync(installation, { recursive: true, encoding: 'utf8' })
    .filter(name => statSync(join(installation, name)).isFile())
    // the marker comes last, as in the installation
    .sort((a, b) => Number(a.endsWith('installed.json')) - Number(b.endsWith('installed.json')))
  for (const name of files) zip.addFile(join(installation, name), `KOLVENPOS/${name.replaceAll(sep, '/')}`)
  zip.end()
  await pipeline(zip.outputStream, createWriteStream(file))
}

import { createPublicKey, type KeyObject, verify } from 'node:crypto'

/** One build of the feed: an archive beside its "latest.yml". */
export interface PublishedBuild {
  readonly version: string
  readonly archive: string
  readonly sha512: string
  readonly size: number
}

/** The last line signs everything above it. So an old build can't be passed off as a new one either. */
const SIGNED = /^(.+\n)signature: (\S+)\n$/s

/** Reads what the feed offers for a system, such as "linux-x64". Fails unless the signature fits the key. */
export function readFeedManifest(text: string, publicKey: string, system: string): PublishedBuild {
  const [, signed = '', signature = ''] = SIGNED.exec(text) ?? []
  if (!verify(null, Buffer.from(signed), keyFrom(publicKey), Buffer.from(signature, 'base64')))
    throw new Error('The signature of "latest.yml" does not fit the key of this build')
  const version = /^version: (\d+\.\d+\.\d+)$/m.exec(text)?.[1]
  const [, archive, sha512, size] =
    new RegExp(`^  - url: ([\\w.-]+-${system}\\.zip)\n    sha512: (\\S+)\n    size: (\\d+)$`, 'm').exec(
      text,
    ) ?? []
  if (!version || !archive || !sha512) throw new Error(`"latest.yml" names no build for ${system}`)
  return { version, archive, sha512, size: Number(size) }
}

function keyFrom(base64: string): KeyObject {
  if (!base64) throw new Error('This build has no key to check updates with')
  return createPublicKey({ key: Buffer.from(base64, 'base64'), format: 'der', type: 'spki' })
}

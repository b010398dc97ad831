/*
 * Runs the secure storage on real files and a test `secret-tool` to check when a master key is
 * made, refused, kept or renewed. Each keyring test gets a temporary folder that serves as the
 * data folder and also holds the tool's kept key, so a new storage on it sees what an earlier one
 * left. The tool has to be installed before a storage looks for its key. The last test needs no
 * keyring and gets a fixed key.
 */
import { existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { keepMasterKeys } from './master-keys.ts'
import { createSecureStorage } from './secure-storage.ts'
import { installTestSecretTool } from './test-secret-tool.ts'
import { thisSystem } from './this-system.ts'

let folder: string
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'kolven-keyring-'))
})
afterEach(() => {
  vi.unstubAllEnvs()
  rmSync(folder, { recursive: true })
})

function installTool(search?: string) {
  const { environment, hasSecret } = installTestSecretTool(folder, search)
  for (const [name, value] of Object.entries(environment)) vi.stubEnv(name, value)
  return { hasSecret }
}

/** A new secure storage, as after a restart. */
const nextStart = () => createSecureStorage(keepMasterKeys(thisSystem, () => folder))

describe.skipIf(process.platform !== 'linux')('the keyring', () => {
  test('makes a master key once, and what it encrypted can be read after a restart', () => {
    installTool()
    const first = nextStart()
    const next = nextStart()
    const secret = first.encrypt('كلمة السر')
    expect(Buffer.from(secret).includes('السر')).toBe(false)
    expect(next.decrypt(secret)).toBe('كلمة السر')
    expect(readFileSync(join(folder, 'kept-master-key'), 'utf8')).toMatch(/^[0-9a-f]{64}$/)
  })

  // None of these is a success with empty output, the only answer that lets a key be made. The
  // last one does hold a secret, but `1234` is 2 bytes in hex instead of 32.
  test.each([
    ['is locked', 'echo "[/1]"; echo "secret-tool: Cannot get secret of a locked object" >&2'],
    ['cannot be reached', 'echo "secret-tool: Cannot autolaunch" >&2; exit 1'],
    ['holds something else', 'echo "[/1]"; echo "secret = 1234"'],
  ])('a keyring that %s is not available, and never gets a new key', (_, search) => {
    const tool = installTool(search)
    expect(nextStart().isAvailable()).toBe(false)
    expect(tool.hasSecret()).toBe(false)
  })

  test('a keyring that holds the key and is locked counts as trouble that passes', () => {
    installTool()
    nextStart().encrypt('made')
    // The mark of the first key stays, while the search now lists an entry without its secret.
    installTool('echo "[/1]"')
    expect(nextStart().keyTrouble()).toMatchObject({ isLasting: false })
  })

  test('a key whose mark is damaged stays in use, and one whose mark cannot be read is trouble', () => {
    installTool()
    const secret = nextStart().encrypt('secret')
    const mark = join(folder, 'secure-storage.key')
    const intact = readFileSync(mark)
    // The length is right, but zero bytes are no hex digits, so the mark is rewritten from the
    // key; a well-formed mark of another key would be refused.
    writeFileSync(mark, Buffer.alloc(64))
    expect(nextStart().decrypt(secret)).toBe('secret')
    expect(readFileSync(mark)).toEqual(intact)

    rmSync(mark)
    // A folder in the file's place exists but can't be read as text.
    mkdirSync(mark)
    expect(nextStart().keyTrouble()).toMatchObject({ reason: expect.stringContaining('EISDIR') })
  })

  test('a key that the keyring has lost is replaced only after a restart, and the new one has a name of its own', () => {
    installTool()
    const old = nextStart().encrypt('old')
    const kept = join(folder, 'kept-master-key')
    const key = readFileSync(kept)
    rmSync(kept)
    expect(() => nextStart().isAvailable()).toThrow('no longer holds it')
    expect(existsSync(kept)).toBe(false)

    const storage = nextStart()
    storage.renewKey()
    const recent = storage.encrypt('recent')
    expect(() => storage.decrypt(old)).toThrow()
    // Bringing the old key back shows that the renewal didn't take over its name.
    writeFileSync(kept, key)
    expect([old, recent].map(nextStart().decrypt)).toEqual(['old', 'recent'])
  })
})

test('tampered or truncated ciphertext is refused', () => {
  const storage = createSecureStorage({
    current: () => Buffer.alloc(32, 1),
    earlier: () => [],
    trouble: () => undefined,
    renew: () => false,
  })
  const secret = Buffer.from(storage.encrypt('secret'))
  const changed = Buffer.from(secret)
  // Flipping one bit changes the byte whatever its value.
  changed[changed.length - 1] = (changed.at(-1) ?? 0) ^ 1
  for (const bytes of [changed, secret.subarray(0, 20), Buffer.alloc(0)])
    expect(() => storage.decrypt(bytes)).toThrow()
})

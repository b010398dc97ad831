import { chmodSync, existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { readMasterKey } from './keyring.ts'
import { createSecureStorage } from './secure-storage.ts'
import { thisSystem } from './this-system.ts'

let folder: string
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'kolven-keyring-'))
  vi.stubEnv('PATH', `${folder}:${process.env.PATH}`)
  vi.stubEnv('DBUS_SESSION_BUS_ADDRESS', 'unix:path=/nowhere')
})
afterEach(() => {
  vi.unstubAllEnvs()
  rmSync(folder, { recursive: true })
})

/** A fake `secret-tool` that keeps its secret in a file; `search` is the script of its search command. */
function installTool(search: string): { stored: () => boolean } {
  const kept = join(folder, 'kept')
  const program = join(folder, 'secret-tool')
  writeFileSync(
    program,
    `#!/bin/sh\nkept="${kept}"\nif [ "$1" = store ]; then cat > "$kept"; else ${search}; fi\n`,
  )
  chmodSync(program, 0o755)
  return { stored: () => existsSync(kept) }
}
const openKeyring = '[ ! -e "$kept" ] || { echo "[/1]"; echo "secret = $(cat "$kept")"; }'

describe.skipIf(process.platform !== 'linux')('the keyring', () => {
  test('makes a master key once, and what it encrypted can be read after a restart', () => {
    installTool(openKeyring)
    const first = createSecureStorage(() => readMasterKey(thisSystem, folder))
    const next = createSecureStorage(() => readMasterKey(thisSystem, folder))
    const secret = first.encrypt('كلمة السر')
    expect(Buffer.from(secret).includes('السر')).toBe(false)
    expect(next.decrypt(secret)).toBe('كلمة السر')
    expect(readFileSync(join(folder, 'kept'), 'utf8')).toMatch(/^[0-9a-f]{64}$/)
  })

  test.each([
    ['is locked', 'echo "[/1]"; echo "secret-tool: Cannot get secret of a locked object" >&2'],
    ['cannot be reached', 'echo "secret-tool: Cannot autolaunch" >&2; exit 1'],
    ['holds something else', 'echo "[/1]"; echo "secret = 1234"'],
  ])('a keyring that %s is not available, and never gets a new key', (_, search) => {
    const tool = installTool(search)
    expect(createSecureStorage(() => readMasterKey(thisSystem, folder)).isAvailable()).toBe(false)
    expect(tool.stored()).toBe(false)
  })
})

test('tampered or truncated ciphertext is refused', () => {
  const storage = createSecureStorage(() => Buffer.alloc(32, 1))
  const secret = Buffer.from(storage.encrypt('secret'))
  const changed = Buffer.from(secret)
  changed[changed.length - 1] = (changed.at(-1) ?? 0) ^ 1
  for (const bytes of [changed, secret.subarray(0, 20), Buffer.alloc(0)])
    expect(() => storage.decrypt(bytes)).toThrow()
})

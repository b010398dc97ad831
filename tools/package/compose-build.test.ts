import { execFileSync } from 'node:child_process'
import { readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { beforeAll, expect, test, vi } from 'vitest'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { root } from '../root.ts'
import { composeBuild } from './compose-build.ts'
import { signProgram } from './sign-program.ts'

/** Windows opens a console for a program of the other kind. */
const WINDOW_PROGRAM = 2

const folder = temporaryFolder()
beforeAll(() => composeBuild(folder, { system: 'win-x64', version: '1.0.0' }))

test('the Windows build starts without a console, and brings its runtime along, but nothing about the machine that built it', () => {
  const launcher = readFileSync(join(folder, 'KOLVENPOS.exe'))
  const header = launcher.readUInt32LE(0x3c)
  expect(launcher.toString('latin1', header, header + 2)).toBe('PE')
  expect(launcher.readUInt16LE(header + 92)).toBe(WINDOW_PROGRAM)
  expect(readdirSync(join(folder, 'versions', '1.0.0')).sort()).toEqual([
    'LICENSES.txt',
    'dist',
    'installed.json',
    'node.exe',
    'node_modules',
    'package.json',
    'resources',
  ])
  const texts = readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .filter(name => /\.(js|css|html|json|txt)$/.test(name))
    .map(name => readFileSync(join(folder, name), 'utf8'))
  expect(texts.filter(text => text.includes(root))).toEqual([])
})

test.each(['a certificate and its key', 'a PKCS#12 file'])('the launcher is signed with %s', kind => {
  const keys = temporaryFolder()
  const file = (name: string) => join(keys, name)
  const secret = `p"a'ss$`
  writeFileSync(file('password'), `${secret}\n`)
  const openssl = (options: string) =>
    execFileSync('openssl', options.split(' '), {
      cwd: keys,
      stdio: 'ignore',
      env: { ...process.env, secret },
    })
  openssl(
    'req -x509 -newkey rsa:2048 -subj /CN=Shop -addext extendedKeyUsage=codeSigning -passout env:secret -keyout key -out certificate',
  )
  openssl('pkcs12 -export -in certificate -inkey key -passin env:secret -passout env:secret -out both')

  const launcher = join(folder, 'KOLVENPOS.exe')
  const named =
    kind === 'a PKCS#12 file'
      ? { KOLVEN_SIGNING_CERTIFICATE: file('both') }
      : { KOLVEN_SIGNING_CERTIFICATE: file('certificate'), KOLVEN_SIGNING_KEY: file('key') }
  expect(signProgram(launcher, { ...named, KOLVEN_SIGNING_PASSWORD_FILE: file('password') })).toBe(true)
  const verified = execFileSync('osslsigncode', ['verify', '-CAfile', file('certificate'), '-in', launcher])
  expect(String(verified)).toContain('Signature verification: ok')

  vi.setSystemTime(Date.now() + 60 * 24 * 60 * 60 * 1000)
  expect(() => signProgram(launcher, { ...named, KOLVEN_SIGNING_PASSWORD_FILE: file('password') })).toThrow(
    'expired',
  )
  vi.useRealTimers()
})

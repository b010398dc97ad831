/*
 * Signs a tiny program with a certificate made on the spot, once for each form in which the
 * certificate and its key can be given, and has the signer verify the result. Then the clock is
 * moved on to see an expired certificate refused.
 */
import { execFileSync } from 'node:child_process'
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test, vi } from 'vitest'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { signProgram } from './sign-program.ts'
import { WINDOWS_COMPILER } from './windows-compiler.ts'

test.each(['a certificate and its key', 'a PKCS#12 file'])('a program is signed with %s', kind => {
  const folder = temporaryFolder()
  const file = (name: string) => join(folder, name)
  // Quotes and a dollar sign would come out changed if a shell read them. The line break that ends
  // the file must not count as part of the password.
  const secret = `p"a'ss$`
  writeFileSync(file('password'), `${secret}\n`)
  // The options are split at each space, so none may contain one.
  const openssl = (options: string) =>
    execFileSync('openssl', options.split(' '), {
      cwd: folder,
      stdio: 'ignore',
      env: { ...process.env, secret },
    })
  openssl(
    'req -x509 -newkey rsa:2048 -subj /CN=Shop -addext extendedKeyUsage=codeSigning -passout env:secret -keyout key -out certificate',
  )
  openssl('pkcs12 -export -in certificate -inkey key -passin env:secret -passout env:secret -out both')
  const program = file('program.exe')
  execFileSync(WINDOWS_COMPILER, ['-x', 'c', '-', '-o', program], { input: 'int main(void) { return 0; }' })

  const environment = {
    KOLVEN_SIGNING_PASSWORD_FILE: file('password'),
    ...(kind === 'a PKCS#12 file'
      ? { KOLVEN_SIGNING_CERTIFICATE: file('both') }
      : { KOLVEN_SIGNING_CERTIFICATE: file('certificate'), KOLVEN_SIGNING_KEY: file('key') }),
  }
  expect(signProgram(program, environment)).toBe(true)
  // The certificate is self-signed, so it stands as its own authority here.
  const verified = execFileSync('osslsigncode', ['verify', '-CAfile', file('certificate'), '-in', program])
  expect(String(verified)).toContain('Signature verification: ok')

  // Without `-days`, openssl makes a certificate for 30 days, so 60 days on it has ended. Only
  // this process sees the moved clock: the signer still signs, and the comparison with
  // `Date.now()` refuses.
  vi.setSystemTime(Date.now() + 60 * 24 * 60 * 60 * 1000)
  expect(() => signProgram(program, environment)).toThrow('expired')
  vi.useRealTimers()
})

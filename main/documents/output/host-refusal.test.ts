/*
 * Checks that a `HostFailure` comes out of `refusingHostFailures` as a validation refusal, with
 * the right English words and an Arabic label.
 */
import { expect, test } from 'vitest'
import { HostFailure, type HostFailureReason } from '#host/desktop-host.ts'
import { refusingHostFailures } from './host-refusal.ts'

// The printer name contains `$&`, which a plain string replacement would expand to the matched
// text; it must arrive unchanged.
test.each<[HostFailureReason, string]>([
  [{ code: 'noPrinters' }, 'No printer is installed on this machine.'],
  [
    { code: 'printerMissing', printer: 'Till "$&"' },
    'The printer "Till "$&"" was not found. Choose another one in the printer settings.',
  ],
  [{ code: 'printRefused', words: 'Out of paper.' }, 'The system did not take the print job: Out of paper.'],
])('a failure of the host is refused in both languages: %o', async (reason, message) => {
  const failing = refusingHostFailures(() => Promise.reject(new HostFailure(reason)))
  // The Arabic wording isn't fixed here; one Arabic letter is enough.
  await expect(failing).rejects.toMatchObject({
    code: 'VALIDATION_FAILED',
    message,
    label: { en: message, ar: expect.stringMatching(/\p{Script=Arabic}/u) },
  })
})

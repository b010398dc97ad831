import { expect, test } from 'vitest'
import { HostFailure } from '#host/desktop-host.ts'
import { dialogFailures } from '#host/dialogs/index.ts'
import { printFailures } from '#host/printing/failures.ts'
import { refusingHostFailures } from './host-refusal.ts'

test.each(Object.values({ ...printFailures, ...dialogFailures }))(
  'a failure of the host is refused in both languages: %s',
  async sentence => {
    const message = sentence.replace('{detail}', 'Till')
    const failing = refusingHostFailures(() => Promise.reject(new HostFailure(message)))
    await expect(failing).rejects.toMatchObject({
      message,
      label: { en: message, ar: expect.stringMatching(/\p{Script=Arabic}/u) },
    })
  },
)

import { defineConfig } from 'vitest/config'

// These limits only end what hangs. Many tests start browsers and processes, and a slow or busy machine is no
// fault, so a test sets no limit of its own and waits with `expect.poll` (`vi.waitFor` gives up after a second).
export default defineConfig({
  test: {
    include: ['{common,contract,bridge,host,main,renderer,tools}/**/*.test.ts'],
    testTimeout: 300_000,
    hookTimeout: 120_000,
    expect: { poll: { timeout: 60_000 } },
  },
})

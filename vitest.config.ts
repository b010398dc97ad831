import { availableParallelism } from 'node:os'
import { join } from 'node:path'
import { defineConfig } from 'vitest/config'

// These limits only end what hangs. Many tests start browsers and processes, and a slow or busy machine is no
// fault, so a test sets no limit of its own and waits with `expect.poll` (`vi.waitFor` gives up after a second).
export default defineConfig({
  test: {
    // projects start in the order of their names: the long tests first, so that none is left to run alone at the end
    projects: [
      {
        extends: true,
        test: {
          name: 'long',
          include: ['{host,tools}/**/*.test.ts'],
          globalSetup: 'tools/stories/set-up.ts',
        },
      },
      {
        extends: true,
        test: { name: 'short', include: ['{common,contract,bridge,main,renderer}/**/*.test.ts'] },
      },
    ],
    // for the processes that tests start; `npm test` sets it too, a bare `vitest` doesn't
    env: {
      NODE_COMPILE_CACHE: join(import.meta.dirname, 'node_modules', '.cache', 'node'),
      KOLVEN_EINVOICE_TRACE: 'off',
    },
    // a test that waits for a window or a process leaves its core idle
    maxWorkers: Math.ceil(availableParallelism() * 1.25),
    testTimeout: 300_000,
    hookTimeout: 120_000,
    expect: { poll: { timeout: 60_000 } },
  },
})

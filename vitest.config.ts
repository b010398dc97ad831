import { defineConfig } from 'vitest/config'

export default defineConfig({
  test: {
    include: ['{common,contract,bridge,host,main,renderer,tools}/**/*.test.ts'],
    testTimeout: 30_000, // many tests start processes, and a slow machine is no fault
  },
})

import { defineConfig } from 'vitest/config'

export default defineConfig({
  test: { include: ['{common,contract,bridge,host,main,renderer,tools}/**/*.test.ts'] },
})

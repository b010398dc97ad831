import { defineConfig } from 'vite'

/** The script that the window runs beside its page: one classic script without imports. */
export default defineConfig({
  publicDir: false,
  build: {
    target: 'esnext',
    emptyOutDir: true,
    lib: {
      entry: 'bridge/bridge-script.ts',
      formats: ['iife'],
      name: 'bridge',
      fileName: () => 'bridge-script.js',
    },
  },
})

import { defineConfig } from 'vite'

/** The script that the window runs beside its page: one classic script without imports. */
export default defineConfig({
  publicDir: false,
  build: {
    outDir: 'dist/bridge',
    emptyOutDir: true,
    target: 'esnext',
    lib: {
      entry: 'bridge/bridge-script.ts',
      formats: ['iife'],
      name: 'bridge',
      fileName: () => 'bridge-script.js',
    },
  },
})

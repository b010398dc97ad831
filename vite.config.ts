import tailwind from '@tailwindcss/vite'
import { defineConfig } from 'vite'

/** The screens: one page, served by the service process to its window and to browsers. */
export default defineConfig({
  root: 'renderer',
  plugins: [tailwind()],
  base: './',
  build: {
    target: 'esnext',
    emptyOutDir: true,
    sourcemap: 'hidden', // `npm start` links them
    assetsInlineLimit: 0,
    rollupOptions: {
      output: {
        codeSplitting: {
          groups: [
            // What every start loads, in one file: it compresses best. Without main.tsx, which waits for a file that
            // needs this one.
            { name: 'first', test: /renderer.shell.(app|web-app|screens)\.tsx$/ },
            { name: 'shared', minShareCount: 20 },
          ],
        },
      },
      onwarn(warning, show) {
        // packages mark their client components for servers that we don't have
        if (warning.code !== 'MODULE_LEVEL_DIRECTIVE') show(warning)
      },
    },
  },
})

import { join, relative } from 'node:path'
import { defineConfig, type Plugin } from 'vite'

const outDir = join(import.meta.dirname, 'dist', 'service')
const OWN_PLACE = /import\.meta\.(url|dirname)/

/** `import.meta.url` and `.dirname` go on naming the source file, so the paths that start from them hold. */
const sourcePlaces: Plugin = {
  name: 'source-places',
  transform: {
    filter: { code: OWN_PLACE },
    handler(code, file) {
      const path = JSON.stringify(relative(outDir, file).replaceAll('\\', '/'))
      const url = `new URL(${path}, import.meta.url).href`
      const dirname = `process.getBuiltinModule('node:path').join(import.meta.dirname, ${path}, '..')`
      return code.replace(new RegExp(OWN_PLACE, 'g'), (_, what) => (what === 'url' ? url : dirname))
    },
  },
}

/**
 * The service process as one file, with what it uses of its packages. Node pays for every module that it loads, in
 * start time and in memory that it never gives back. Not minified, so that a stack trace keeps its names.
 */
export default defineConfig({
  publicDir: false,
  plugins: [sourcePlaces],
  ssr: { noExternal: true },
  build: {
    ssr: 'main/start.ts',
    outDir,
    target: 'esnext',
    rollupOptions: { output: { codeSplitting: false, comments: false } },
  },
})

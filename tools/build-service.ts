import { basename, dirname, join } from 'node:path'
import { build, type Plugin } from 'vite'
import { root } from './root.ts'

/** How the service names a script that runs in a thread or process of its own. */
const OWN_SCRIPT = /new URL\('(\.\/[\w-]+)\.ts', import\.meta\.url\)/g

/**
 * Each script of the service as one file, with what it uses of its packages. Node pays for every module that it loads,
 * in start time and in memory that it never gives back. Not minified, so that a stack trace keeps its names.
 */
const buildScript = (script: string, folder: string, onScript: (path: string) => void) =>
  build({
    root,
    configFile: false,
    logLevel: 'warn',
    publicDir: false,
    plugins: [builtNames(onScript)],
    resolve: { alias: deployment ? { '#common/deployment.ts': deployment } : {} },
    ssr: { noExternal: true },
    build: {
      ssr: script,
      outDir: folder,
      emptyOutDir: false,
      target: 'esnext',
      rollupOptions: { output: { codeSplitting: false, comments: false } },
    },
  })

const builtNames = (onScript: (path: string) => void): Plugin => ({
  name: 'built-names',
  enforce: 'pre', // the sources as they are written
  transform: (code, file) =>
    code.replace(OWN_SCRIPT, (_, name) => {
      onScript(join(dirname(file), `${name}.ts`))
      return `new URL('./${basename(name)}.js', import.meta.url)`
    }),
})

// a test delivers to itself, and names a `deployment.ts` of its own
const [folder = '', deployment] = process.argv.slice(2)
// a set that grows while it is walked: the built scripts name further ones
const scripts = new Set([join(root, 'main', 'start.ts')])
for (const script of scripts) await buildScript(script, folder, found => scripts.add(found))

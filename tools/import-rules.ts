import { posix } from 'node:path'

// Every path here is written with "/", on Windows too.

/** What each top folder may import: our own folders, and packages. */
export const RULES: Readonly<Record<string, { folders: readonly string[]; packages: readonly string[] }>> = {
  common: { folders: [], packages: [] },
  contract: { folders: ['common'], packages: ['zod'] },
  bridge: { folders: ['contract', 'common'], packages: ['zod'] },
  host: { folders: [], packages: ['yauzl', 'pdfjs-dist'] },
  main: {
    folders: ['contract', 'common', 'host/desktop-host.ts'],
    packages: ['drizzle-orm', 'zod', '@e965/xlsx', '@noble/curves', 'qr', 'socket.io-client'],
  },
  renderer: {
    folders: ['bridge', 'contract', 'common'],
    packages: ['react', 'react-dom', 'radix-ui', 'zustand', 'lucide-react', 'qr', 'recharts'],
  },
}

/** The subsystems of main/, lowest first. Each may call those before it, and read the tables of any, but write only its own. */
const SUBSYSTEMS: readonly string[] = [
  'runtime',
  'einvoice',
  'spreadsheets',
  'access',
  'settings',
  'assistant',
  'catalog',
  'cashdesk',
  'sales',
  'documents',
  'einvoicing',
  'restaurant',
  'inventory',
  'procurement',
  'accounting',
  'reports',
  'backup',
  'remote',
  'online',
  'tracks',
  'updates',
  'support',
  'assembly',
  'testing',
]

/** The entry point: the only file that may import the host's implementation. */
const ENTRY = { file: 'main/start.ts', may: ['host/index.ts', 'main/assembly'] }
const FOR_TESTS = {
  folders: ['host', 'main/testing'],
  packages: ['vitest', 'libxml2-wasm', 'jsqr', 'pngjs', 'socket.io'],
}

/** The project file that an import resolves to; undefined for a package. */
export function targetOf(file: string, specifier: string): string | undefined {
  if (specifier.startsWith('#')) return specifier.slice(1)
  return specifier.startsWith('.') ? posix.join(posix.dirname(file), specifier) : undefined
}

/** Returns why an import is forbidden, or undefined if it is allowed. */
export function refusal(file: string, specifier: string): string | undefined {
  const [top = ''] = file.split('/')
  const rule = RULES[top]
  if (!rule) throw new Error(`No import rule covers ${file}`)
  const forTest = isForTests(file)
  if (specifier.startsWith('node:'))
    return forTest || top === 'main' || top === 'host' ? undefined : `${top}/ runs in the page, without Node`

  const target = targetOf(file, specifier)
  if (!target) {
    const name = packageOf(specifier)
    const allowed = forTest ? [...rule.packages, ...FOR_TESTS.packages] : rule.packages
    return allowed.includes(name) ? undefined : `${top}/ may not load the package ${name}`
  }
  if (!forTest && isForTests(target)) return `only tests may import ${target}`
  const isSameTop = within(target, top)
  if (specifier.startsWith('.') && !isSameTop) return `write #${target} for a file of another folder`
  if (file === ENTRY.file && ENTRY.may.some(folder => within(target, folder))) return undefined
  if (forTest && FOR_TESTS.folders.some(folder => within(target, folder))) return undefined
  if (!isSameTop)
    return rule.folders.some(folder => within(target, folder))
      ? undefined
      : `${top}/ may not import ${target}`
  if (within(file, 'renderer/ui') && !within(target, 'renderer/ui'))
    return 'renderer/ui/ may import no other folder of the screens'
  return top === 'main' ? subsystemRefusal(file, target, forTest) : undefined
}

function subsystemRefusal(file: string, target: string, forTest: boolean): string | undefined {
  const [from = '', to = ''] = [file, target].map(path => path.split('/')[1])
  if (from === to) return undefined
  const unknown = [from, to].find(name => !SUBSYSTEMS.includes(name))
  if (unknown) return `give main/${unknown}/ its place in the order of tools/import-rules.ts`
  if (isTables(target)) return undefined
  if (target !== `main/${to}/index.ts`) return `enter main/${to}/ by its index.ts or a tables.ts`
  // any subsystem may import a tables.ts, so it must not pull in another's index.ts
  if (isTables(file) && to !== 'runtime') return `a tables.ts may not load main/${to}/index.ts`
  return forTest || SUBSYSTEMS.indexOf(to) < SUBSYSTEMS.indexOf(from)
    ? undefined
    : `main/${to}/ stands above main/${from}/: hand the call in at assembly`
}

export const isForTests = (path: string): boolean => /\.test\.|\.child\.|\/test-|^main\/testing\//.test(path)
const isTables = (path: string): boolean => path.endsWith('/tables.ts')

const within = (target: string, folder: string): boolean =>
  target === folder || target.startsWith(`${folder}/`)

const packageOf = (specifier: string): string =>
  specifier
    .split('/')
    .slice(0, specifier.startsWith('@') ? 2 : 1)
    .join('/')

import { globSync, readFileSync } from 'node:fs'
import { dirname, join, normalize } from 'node:path'
import { root } from './root.ts'

/** What each top folder may import: our own folders, and packages. */
const RULES: Readonly<Record<string, { folders: readonly string[]; packages: readonly string[] }>> = {
  common: { folders: [], packages: [] },
  contract: { folders: ['common'], packages: ['zod'] },
  bridge: { folders: ['contract', 'common'], packages: ['zod'] },
  host: { folders: [], packages: [] },
  main: {
    folders: ['contract', 'common', 'host/desktop-host.ts'],
    packages: ['drizzle-orm', 'zod', '@e965/xlsx', '@noble/curves', 'qr'],
  },
  renderer: {
    folders: ['bridge', 'contract', 'common'],
    packages: ['react', 'react-dom', 'radix-ui', 'zustand', 'lucide-react'],
  },
}
/** The one file that joins the service process with the machine it runs on. */
const ENTRY = { file: 'main/start.ts', may: ['host/index.ts', 'main/assembly'] }
const FOR_TESTS = { folders: ['host', 'main/testing'], packages: ['vitest', 'libxml2-wasm', 'jsqr', 'pngjs'] }

const IMPORT =
  /(?:^|[\s;])(?:import|export)\s(?:[^'"`;]*?\sfrom\s+)?['"]([^'"]+)['"]|import\(\s*['"]([^'"]+)['"]\s*\)/g

/** Says what is wrong with an import, or nothing. */
export function refusal(file: string, specifier: string): string | undefined {
  const [top = '', subsystem = ''] = file.split('/')
  const rule = RULES[top]
  if (!rule || specifier.startsWith('node:')) return undefined
  const forTest = /\.test\.|\.child\.|\/test-|^main\/testing\//.test(file)

  if (!/^[.#]/.test(specifier)) {
    const name = packageOf(specifier)
    const allowed = forTest ? [...rule.packages, ...FOR_TESTS.packages] : rule.packages
    return allowed.includes(name) ? undefined : `${top}/ may not load the package ${name}`
  }
  const target = specifier.startsWith('#') ? specifier.slice(1) : normalize(join(dirname(file), specifier))
  const [targetTop = '', targetSubsystem = ''] = target.split('/')
  if (specifier.startsWith('.') && targetTop !== top) return `write #${target} for a file of another folder`
  if (file === ENTRY.file && ENTRY.may.some(folder => within(target, folder))) return undefined
  if (forTest && FOR_TESTS.folders.some(folder => within(target, folder))) return undefined
  if (targetTop !== top)
    return rule.folders.some(folder => within(target, folder))
      ? undefined
      : `${top}/ may not import ${target}`
  return top === 'main' && targetSubsystem !== subsystem && target !== `main/${targetSubsystem}/index.ts`
    ? `enter main/${targetSubsystem}/ by its index.ts`
    : undefined
}

const within = (target: string, folder: string): boolean =>
  target === folder || target.startsWith(`${folder}/`)

const packageOf = (specifier: string): string =>
  specifier
    .split('/')
    .slice(0, specifier.startsWith('@') ? 2 : 1)
    .join('/')

function refusedImports(): string[] {
  const files = globSync(`{${Object.keys(RULES).join(',')}}/**/*.{ts,tsx}`, { cwd: root })
  return files.flatMap(file => {
    const source = readFileSync(join(root, file), 'utf8')
    return [...source.matchAll(IMPORT)].flatMap(([, from, lazily]) => {
      const reason = refusal(file, from ?? lazily ?? '')
      return reason ? [`${file}: ${reason}`] : []
    })
  })
}

if (import.meta.main) {
  const refused = refusedImports()
  for (const line of refused) console.error(line)
  process.exit(refused.length ? 1 : 0)
}

/*
 * Reads the import statements out of source texts with a regular expression and reports what
 * breaks the rules: refused imports, circles of files, and writes to foreign tables. Run directly,
 * it checks the folders named in RULES and exits with 1 if there is a fault.
 */
import { globSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { foreignWrites } from './foreign-writes.ts'
import { RULES, refusal, targetOf } from './import-rules.ts'
import { root } from './root.ts'

/**
 * Group 1 is `type`, group 2 the specifier of a static import or export, group 3 that of a dynamic
 * one.
 */
const IMPORT =
  /(?:^|[\s;])(?:import|export)\s+(type\s)?(?:[^'"`;]*?\sfrom\s+)?['"]([^'"]+)['"]|import\(\s*['"]([^'"]+)['"]\s*\)/g

/** Takes the sources keyed by path (with either separator), and returns the rule violations. */
export function findFaults(sources: ReadonlyMap<string, string>): string[] {
  const faults: string[] = []
  const loads = new Map<string, string[]>()
  for (const [path, source] of sources) {
    const file = path.replaceAll('\\', '/')
    for (const [, typeOnly, atLoad, lazily] of source.matchAll(IMPORT)) {
      const reason = refusal(file, atLoad ?? lazily ?? '')
      if (reason) faults.push(`${file}: ${reason}`)
      const target = atLoad && !typeOnly && targetOf(file, atLoad)
      if (target) loads.getOrInsert(file, []).push(target)
    }
  }
  const circles = circlesIn(loads).map(circle => `import circle: ${circle.join(' → ')}`)
  return [...faults, ...circles, ...foreignWrites(sources)]
}

function circlesIn(loads: ReadonlyMap<string, readonly string[]>): string[][] {
  const circles: string[][] = []
  const visited = new Set<string>()
  function visit(file: string, path: readonly string[]): void {
    // With a path of x, a, b and a reached again, the circle is a, b, a. This has to come before
    // the `visited` test, since a file on the path is visited already.
    if (path.includes(file)) circles.push([...path.slice(path.indexOf(file)), file])
    if (visited.has(file)) return
    visited.add(file)
    for (const target of loads.get(file) ?? []) visit(target, [...path, file])
  }
  for (const file of loads.keys()) visit(file, [])
  return circles
}

if (import.meta.main) {
  const files = globSync(`{${Object.keys(RULES).join(',')}}/**/*.{ts,tsx}`, { cwd: root })
  const faults = findFaults(new Map(files.map(file => [file, readFileSync(join(root, file), 'utf8')])))
  for (const line of faults) console.error(line)
  process.exit(faults.length ? 1 : 0)
}

import { CHECKS, passes } from './checks.ts'

// `npm run check types` runs one of them, `npm run check` all: what needs no browser and no printer.
const names = process.argv.slice(2)
const unknown = names.filter(name => !Object.hasOwn(CHECKS, name))
if (unknown.length > 0) {
  console.error(`There is no check "${unknown.join('", "')}", but: ${Object.keys(CHECKS).join(', ')}`)
  process.exit(1)
}
for (const [name, program] of Object.entries(CHECKS))
  if (names.length === 0 || names.includes(name)) if (!(await passes(name, program))) process.exitCode = 1

export { builtInName } from '#common/built-in-names.ts'

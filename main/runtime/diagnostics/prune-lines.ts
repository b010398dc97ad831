import { existsSync, readFileSync } from 'node:fs'
import { replaceFile } from '../files/replace-file.ts'

/** Drops lines older than `oldest`, and incomplete ones. Returns how many. */
export function pruneLines(path: string, oldest: number): number {
  if (!existsSync(path)) return 0
  const lines = readFileSync(path, 'utf8')
    .split('\n')
    .filter(line => line !== '')
  const kept = lines.filter(line => timeOf(line) >= oldest)
  if (kept.length < lines.length) replaceFile(path, kept.map(line => `${line}\n`).join(''))
  return lines.length - kept.length
}

const START = '{"timestamp":"'
const TIME_LENGTH = '2026-01-01T00:00:00.000Z'.length

/** NaN for a line without a readable time. */
function timeOf(line: string): number {
  // parsing every line of a full journal would hold up the till
  if (line.startsWith(START) && line.endsWith('}'))
    return Date.parse(line.slice(START.length, START.length + TIME_LENGTH))
  try {
    return Date.parse(JSON.parse(line).timestamp)
  } catch {
    return Number.NaN
  }
}

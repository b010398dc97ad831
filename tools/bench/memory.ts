import { readFileSync } from 'node:fs'
import type { Figure } from './figure.ts'

const megabytesOf = (pid: number, field: string): number =>
  Number(new RegExp(`${field}:\\s+(\\d+)`).exec(readFileSync(`/proc/${pid}/status`, 'utf8'))?.[1]) / 1024

export const residentMegabytes = (pid: number): number => megabytesOf(pid, 'VmRSS')

/** Samples a process until the scope ends; the figures tell how far it has been above where it began. */
export function watchGrowth(pid: number) {
  const sample = () => ({ resident: residentMegabytes(pid), own: megabytesOf(pid, 'RssAnon') })
  const before = sample()
  const growth = { resident: 0, own: 0 }
  const sampling = setInterval(() => {
    const { resident, own } = sample()
    growth.resident = Math.max(growth.resident, resident - before.resident)
    growth.own = Math.max(growth.own, own - before.own)
  }, 20)
  return {
    figure: (): Figure => ({
      name: 'what the service process grows by meanwhile',
      measured: growth.resident,
      unit: 'MB',
      aim: { value: 200 },
    }),
    /** SQLite maps the first 256 MB of the database. Those pages are the system's file cache, but count as resident. */
    withoutMappedFiles: (): Figure => ({
      name: 'the same without the mapped part of the database file',
      measured: growth.own,
      unit: 'MB',
    }),
    [Symbol.dispose]: () => clearInterval(sampling),
  }
}

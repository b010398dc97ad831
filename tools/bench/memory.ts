import { readFileSync } from 'node:fs'
import type { Figure } from './figure.ts'

export const residentMegabytes = (pid: number): number =>
  Number(/VmRSS:\s+(\d+)/.exec(readFileSync(`/proc/${pid}/status`, 'utf8'))?.[1]) / 1024

/** Samples a process until the scope ends; the figure tells how far it has been above where it began. */
export function watchGrowth(pid: number) {
  const before = residentMegabytes(pid)
  let growth = 0
  const sampling = setInterval(() => {
    growth = Math.max(growth, residentMegabytes(pid) - before)
  }, 20)
  return {
    figure: (): Figure => ({
      name: 'what the service process grows by meanwhile',
      measured: growth,
      unit: 'MB',
      aim: { value: 200 },
    }),
    [Symbol.dispose]: () => clearInterval(sampling),
  }
}

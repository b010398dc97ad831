import { readFileSync } from 'node:fs'
import type { Figure } from './figure.ts'

export const residentMegabytes = (pid: number): number =>
  Number(/VmRSS:\s+(\d+)/.exec(readFileSync(`/proc/${pid}/status`, 'utf8'))?.[1]) / 1024

/** Samples a process until the scope ends; `figure` tells how far it has been above where it began. */
export function watchGrowth(pid: number) {
  const before = residentMegabytes(pid)
  let peak = before
  const sampling = setInterval(() => {
    peak = Math.max(peak, residentMegabytes(pid))
  }, 20)
  const name = 'what the service process grows by meanwhile'
  return {
    figure: (): Figure => ({ name, measured: peak - before, unit: 'MB', aim: { value: 200 } }),
    [Symbol.dispose]: () => clearInterval(sampling),
  }
}

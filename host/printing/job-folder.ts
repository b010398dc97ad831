import { rmSync } from 'node:fs'
import { mkdir, mkdtemp } from 'node:fs/promises'
import { join } from 'node:path'

const jobsIn = (userData: string): string => join(userData, 'print-jobs')

/** A folder for one job, which only its owner can read. */
export async function makeJobFolder(userData: string): Promise<string> {
  await mkdir(jobsIn(userData), { recursive: true, mode: 0o700 })
  return mkdtemp(join(jobsIn(userData), 'job-'))
}

/** Removes what a killed process has left. Call it only while the data folder is locked for this one. */
export function removeLeftJobs(userData: string): void {
  try {
    rmSync(jobsIn(userData), { recursive: true, force: true })
  } catch (failure) {
    console.error(failure)
  }
}

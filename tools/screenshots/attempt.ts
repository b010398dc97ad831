const missing = new Map<string, string>()

/** Takes a picture. If it fails, the others are still taken; the command lists at its end what is missing, and fails. */
export async function attempt(name: string, take: () => Promise<void>): Promise<boolean> {
  try {
    await take()
    return true
  } catch (reason) {
    if (missing.size === 0) process.once('exit', listMissing)
    process.exitCode = 1
    missing.set(name, reason instanceof Error ? reason.message : String(reason))
    return false
  }
}

function listMissing(): void {
  console.error(`\nThese ${missing.size} could not be photographed:`)
  for (const [name, reason] of missing) console.error(`\n${name}: ${reason.slice(0, 500)}`)
}

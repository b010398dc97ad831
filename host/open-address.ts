import { spawn } from 'node:child_process'

const openers: Partial<Record<NodeJS.Platform, string[]>> = {
  win32: ['rundll32', 'url.dll,FileProtocolHandler'],
  darwin: ['open'],
}

/** Hands a web or mail address to the system; any other address is not opened. */
export function openAddress(address: string): void {
  if (!URL.canParse(address)) return
  const { protocol, href } = new URL(address)
  if (protocol !== 'https:' && protocol !== 'mailto:') return
  const [program = 'xdg-open', ...args] = openers[process.platform] ?? []
  const child = spawn(program, [...args, href], { detached: true, stdio: 'ignore' })
  // nothing on this machine opens addresses, and the page has nothing to do about it
  child.on('error', () => undefined)
  child.unref()
}

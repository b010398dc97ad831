import { startProgram } from './start-program.ts'

const openers: Partial<Record<NodeJS.Platform, string[]>> = {
  win32: ['rundll32', 'url.dll,FileProtocolHandler'],
  darwin: ['open'],
}

/** Hands a web or mail address to the system, and says whether it was taken; any other address is not opened. */
export async function openAddress(address: string): Promise<boolean> {
  if (!URL.canParse(address)) return false
  const { protocol, href } = new URL(address)
  if (protocol !== 'https:' && protocol !== 'mailto:') return false
  const [program = 'xdg-open', ...args] = openers[process.platform] ?? []
  return startProgram(program, [...args, href])
}

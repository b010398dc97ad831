import { text } from 'node:stream/consumers'
import { z } from 'zod'
import type { DesktopHost } from '#host/desktop-host.ts'
import { DeviceKeyFile, getKeyFilePath, registerDevice } from '#main/remote/index.ts'

/** Reads what the central server issued for this device from the standard input, where no process list shows it. */
export async function registerThisDevice({ folders, secureStorage, exit }: DesktopHost): Promise<never> {
  try {
    const issued = issuedIn(await text(process.stdin))
    registerDevice(new DeviceKeyFile(getKeyFilePath(folders.userData), secureStorage), issued)
  } catch (failure) {
    const reason = failure instanceof z.ZodError ? z.prettifyError(failure) : failure
    console.error(`This device was not registered. ${reason}`)
    return exit(1)
  }
  console.error('This device is registered.')
  return exit(0)
}

function issuedIn(json: string): unknown {
  try {
    return JSON.parse(json)
  } catch {
    // the parser's message would quote the device's secret
    throw new Error('The standard input holds no JSON.')
  }
}

import { BrowserUnreachable, type HostWindow } from '#host/desktop-host.ts'
import { findWorkspace, openCloudDesktop } from '#main/remote/index.ts'
import { recordError } from '#main/runtime/index.ts'
import type { Application } from './application.ts'
import { openMovingNotice } from './moving-notice.ts'

const SWITCH = '--cloud-url='

/**
 * Opens the window of a shop that has moved to the hosting, and carries out a move that was planned. The local database
 * stays closed for good then: two shops would go on from the same invoice numbers. False for a shop of this device.
 */
export async function openHostedWorkspace({ host, readDeviceKey }: Application): Promise<boolean> {
  try {
    const switchAddress = process.argv.find(argument => argument.startsWith(SWITCH))?.slice(SWITCH.length)
    let notice: HostWindow | undefined
    const address = await findWorkspace({
      host,
      deviceKey: readDeviceKey,
      switchAddress,
      beforeMove: async () => {
        notice = await openMovingNotice(host)
      },
    })
    if (!address) return false
    await openCloudDesktop(host, address)
    await notice?.close()
  } catch (failure) {
    if (failure instanceof BrowserUnreachable) throw failure // that has nothing to do with the hosting
    recordError('cloud-migration', failure)
    const reason = failure instanceof Error && failure.message
    await host.showError('KOLVENPOS — النقل السحابي', reason || 'تعذر إتمام النقل. تواصل مع الدعم.')
    host.quit()
  }
  return true
}

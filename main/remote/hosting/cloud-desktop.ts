import { SITE_LINKS } from '#common/deployment.ts'
import type { DesktopHost } from '#host/desktop-host.ts'
import { recordError } from '#main/runtime/index.ts'
import { validateCloudUrl } from './workspace-address.ts'

type CloudDesktopHost = Pick<DesktopHost, 'openWebWindow' | 'openInBrowser' | 'showError' | 'quit'>

/** Opens the window on the hosted workspace. If that can't be reached, the application says so and ends. */
export async function openCloudDesktop(host: CloudDesktopHost, address: string): Promise<void> {
  const workspace = validateCloudUrl(address)
  const window = await host.openWebWindow({
    title: 'KOLVENPOS — سحابي',
    width: 1440,
    height: 900,
    minimumWidth: 640,
    minimumHeight: 480,
    background: '#f8f8ff',
    origin: new URL(workspace).origin,
    onNewWindow: page => void openPrivacyPolicy(host, page),
  })
  try {
    await window.load(workspace)
  } catch (failure) {
    recordError('cloud-desktop.load', failure)
    await host.showError(
      'KOLVENPOS',
      'تعذر الاتصال بالمساحة السحابية. تحقق من الإنترنت ثم افتح البرنامج مجددًا. لم يتم التحويل إلى قاعدة بيانات محلية.',
    )
    host.quit()
  }
}

/** The one page outside the workspace that its window lets open, in the system's browser. */
async function openPrivacyPolicy(host: CloudDesktopHost, page: string): Promise<void> {
  if (page !== URL.parse(SITE_LINKS.privacy)?.href) return
  if (!(await host.openInBrowser(page)))
    recordError('cloud-desktop.privacy', `The system did not open ${page}`)
}

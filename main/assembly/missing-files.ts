import { labelOf } from '#contract/messages/message.ts'
import { startMessages } from '#contract/messages/start-messages.ts'
import type { DesktopHost } from '#host/desktop-host.ts'
import { WINDOW_FRAME } from './window-frame.ts'

/** Without one of these there is no window, or a database that is only half as new as the application. */
const NEEDED = /^(package\.json|resources\/.*|dist\/bridge\/.*|dist\/screens\/index\.html)$/

const MOST_NAMED = 5

export class FilesMissing extends Error {
  override readonly name = 'FilesMissing'
}

/** Says which files of the application are gone. The shop opens without them where it can. */
export async function checkFiles(host: DesktopHost): Promise<void> {
  const missing = await host.missingFiles()
  if (missing.length === 0) return
  const names = [host.folders.application, ...missing.slice(0, MOST_NAMED)].join('\n')
  if (missing.some(name => NEEDED.test(name))) throw new FilesMissing(names)
  const { ar, en } = labelOf(startMessages.filesMissing)
  // not awaited: who sells meanwhile needn't answer it
  void host.showError(WINDOW_FRAME.title, [ar, en, names].join('\n\n'))
}

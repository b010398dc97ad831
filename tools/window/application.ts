import { join } from 'node:path'
import { ANY_PORT, lastStart, nextStart, portOf } from './browser-start.ts'
import { openPage, type Page } from './page.ts'
import { type Start, startServiceProcess } from './service-process.ts'

const ADDRESS = 'https://app.kolvenpos.localhost/'

export interface RunningApplication extends AsyncDisposable {
  readonly page: Page
  /** Waits for the application to relaunch, and returns its new page. */
  restarted(): Promise<Page>
  stop(): Promise<void>
}

/** Starts the application headless, on its own data folder. */
export async function startApplication(start: Start): Promise<RunningApplication> {
  const profile = join(start.folder, 'window')
  let browser = lastStart(profile)
  const service = startServiceProcess(start, `--remote-debugging-port=${ANY_PORT}`)

  async function nextPage(): Promise<Page> {
    browser = await nextStart(profile, browser)
    return await openPage(portOf(browser), ADDRESS)
  }
  return {
    page: await service.whileRunning(nextPage()),
    restarted: () => service.whileRunning(nextPage()),
    stop: service.stop,
    [Symbol.asyncDispose]: service.stop,
  }
}

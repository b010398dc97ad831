import { webFailures } from '#contract/messages/web-failures.ts'
import type { Page } from './page.ts'

/** In a browser: the next such request reaches the server, but the page waits in vain for as long as it repeats it. */
export const giveUpOnce = (page: Page, group = 'sales', member = 'complete') =>
  page.evaluate(`{
    const api = desktopApi.${group}
    const { ${member}: send } = api
    api.${member} = async (...request) => {
      api.${member} = send
      await send(...request)
      throw new Error('${webFailures.unansweredYet.ar}')
    }
  }`)

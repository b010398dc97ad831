import type { DesktopHost, WebWindow } from '#host/desktop-host.ts'
import { recordError } from '#main/runtime/index.ts'
import type { AdminSession } from './ordering-platform.ts'
import { signInScript } from './sign-in-script.ts'
import { siteRefusal } from './site-refusal.ts'

const SITE_PARTITION = 'persist:vendrika-site'

const PAGES = {
  voice: { path: '/calls', title: 'KOLVENPOS — النظام الصوتي' },
  tables: { path: '/tables', title: 'KOLVENPOS — الطاولات ورموز QR' },
  admin: { path: '', title: 'KOLVENPOS — إدارة الموقع' },
} as const
export type SitePage = keyof typeof PAGES

export type SiteHost = Partial<Pick<DesktopHost, 'openWebWindow' | 'openInBrowser'>>

const SIGN_IN_PATH = '/admin/login'

export interface SiteAccess {
  /** The user may administer the site. Otherwise a window never leaves the page that it was opened for. */
  readonly everywhere: boolean
}

interface OpenWindow extends SiteAccess {
  readonly adminUrl: string
  readonly window: Promise<WebWindow>
  /** The latest one alone signs in. */
  visit: number
}

/** The windows that show the site's own pages: at most one of each kind. */
export class SiteWindows {
  readonly #host: SiteHost
  readonly #open = new Map<SitePage, OpenWindow>()

  constructor(host: SiteHost) {
    this.#host = host
  }

  async openInBrowser(address: string): Promise<void> {
    if (!(await this.#host.openInBrowser?.(address))) throw siteRefusal('PAGE_NOT_OPENED')
  }

  /** Resolves when the window is there; its page may still be loading. */
  async show(
    page: SitePage,
    adminUrl: string,
    session: AdminSession | null,
    { everywhere }: SiteAccess,
  ): Promise<void> {
    const before = this.#open.get(page)
    const isFitting = before?.adminUrl === adminUrl && before.everywhere === everywhere
    const open = isFitting ? before : this.#openWindow(page, adminUrl, everywhere)
    const window = await open.window
    // the site has moved, or somebody with other rights has opened it
    if (before !== open) void before?.window.then(old => old.close())
    window.focus()
    void visit(open, window, adminUrl + PAGES[page].path, session)
  }

  /** Leaves those that can't leave their page. */
  closeAdministration(): void {
    for (const { everywhere, window } of this.#open.values())
      if (everywhere)
        window.then(
          opened => opened.close(),
          () => undefined, // it was never opened, which whoever asked for it was told
        )
  }

  #openWindow(page: SitePage, adminUrl: string, everywhere: boolean): OpenWindow {
    const { openWebWindow } = this.#host
    if (!openWebWindow) throw siteRefusal('PAGE_NOT_OPENED')
    const { origin, pathname } = new URL(adminUrl + PAGES[page].path)
    const administration = new RegExp(`^${RegExp.escape(adminUrl)}(?=[/?#]|$)`)
    const openLink = (address: string) => {
      const mayOpen = everywhere || !administration.test(address)
      if (mayOpen && /^https?:/i.test(address)) void this.#host.openInBrowser?.(address)
    }
    const window = openWebWindow({
      title: PAGES[page].title,
      width: 1280,
      height: 820,
      background: '#ffffff',
      origin,
      ...(!everywhere && { pages: [pathname, SIGN_IN_PATH] }),
      session: SITE_PARTITION,
      permissions: ['media', 'notifications'],
      onLeave: openLink,
      onNewWindow: openLink,
    })
    const open: OpenWindow = { adminUrl, everywhere, window, visit: 0 }
    const forget = () => {
      if (this.#open.get(page) === open) this.#open.delete(page)
    }
    window.then(opened => opened.onClosed(forget), forget)
    this.#open.set(page, open)
    return open
  }
}

async function visit(
  open: OpenWindow,
  window: WebWindow,
  address: string,
  session: AdminSession | null,
): Promise<void> {
  const number = ++open.visit
  const isOver = () => window.closed || number !== open.visit
  try {
    await window.load(session ? new URL(SIGN_IN_PATH, address).href : address)
  } catch (failure) {
    if (!isOver()) recordError('online-site:window', failure)
    return
  }
  if (!session || isOver()) return
  try {
    await window.evaluate(signInScript(address, session))
  } catch (failure) {
    if (!isOver()) recordError('online-site:sign-in', failure)
  }
}

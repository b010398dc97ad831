import type { DesktopHost, HostWindow } from '#host/desktop-host.ts'
import { WINDOW_FRAME } from './window-frame.ts'

/** Stands there while a shop is sent to the hosting, which takes minutes on a slow line. */
export async function openMovingNotice(host: Pick<DesktopHost, 'openWindow'>): Promise<HostWindow> {
  const window = await host.openWindow({
    ...WINDOW_FRAME,
    address: 'https://moving.kolvenpos.localhost/',
    serve: async () => ({ body: Buffer.from(PAGE), type: 'text/html; charset=utf-8' }),
    headers: { 'Content-Security-Policy': `default-src 'none'; style-src 'unsafe-inline'` },
    bridgeScript: '',
    developerTools: false,
    answer: async () => undefined,
  })
  // the snapshot holds the process before anything is sent
  await Promise.race([window.loaded, new Promise<void>(resolve => window.onClosed(resolve))])
  return window
}

const PAGE = `<!doctype html>
<html lang="ar" dir="rtl">
<title>KOLVENPOS — النقل السحابي</title>
<style>
  html { color-scheme: light dark; font: 18px/1.7 system-ui, sans-serif }
  body { display: grid; place-content: center; min-height: 100vh; margin: 0; padding: 0 24px; text-align: center }
  h1 { font-size: 28px }
  p { margin: 0 }
</style>
<h1>جارٍ نقل بيانات المحل إلى السحابة…</h1>
<p>قد يستغرق ذلك عدة دقائق. لا تغلق هذه النافذة.</p>
<p lang="en" dir="ltr">The shop is moving to the cloud. This can take several minutes: keep this window open.</p>
</html>`

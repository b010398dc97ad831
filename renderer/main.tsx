import './ui/tokens.css'
import { type ComponentType, lazy, Suspense } from 'react'
import { createRoot } from 'react-dom/client'
import { isWebClient } from '#bridge/is-web-client.ts'
import { App } from './shell/app.tsx'
import { installClientDiagnostics, reportClientError } from './shell/client-diagnostics.ts'
import { Screens } from './shell/screens.tsx'
import { WebApp } from './shell/web-app.tsx'

const root = document.getElementById('root')
// imported lazily: the desktop window gets its API from the bridge script
if (isWebClient) (await import('#bridge/web-desktop-api.ts')).installWebDesktopApi()
installClientDiagnostics()
if (!root) throw new Error('Renderer root element was not found')

/** The service names the part of the application that the window shows, unless it is the shop. */
const PARTS: Readonly<Record<string, ComponentType>> = {
  '#recovery': lazy(async () => ({
    default: (await import('./recovery/closed-shop-page.tsx')).ClosedShopPage,
  })),
  '#new-business': lazy(async () => ({
    default: (await import('./recovery/new-business-page.tsx')).NewBusinessPage,
  })),
}
const DesktopApp = PARTS[location.hash] ?? App
const report = (error: unknown) => reportClientError('react', error)
createRoot(root, { onCaughtError: report, onUncaughtError: report }).render(
  <Screens>
    <Suspense>{isWebClient ? <WebApp /> : <DesktopApp />}</Suspense>
  </Screens>,
)

import { createRoot } from 'react-dom/client'
import { isWebClient } from '#bridge/is-web-client.ts'
import { installClientDiagnostics, reportClientError } from './shell/client-diagnostics.ts'
import { StatusPage } from './shell/status-page.tsx'

// the desktop window has its API already, and needn't load what makes one
if (isWebClient) (await import('#bridge/web-desktop-api.ts')).installWebDesktopApi()
installClientDiagnostics()

const report = (error: unknown) => reportClientError('react', error)
createRoot(document.getElementById('root') as HTMLElement, {
  onCaughtError: report,
  onUncaughtError: report,
}).render(<StatusPage />)

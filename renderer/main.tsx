import { createRoot } from 'react-dom/client'
import { installWebDesktopApi } from '#bridge/web-desktop-api.ts'
import { installClientDiagnostics, reportClientError } from './shell/client-diagnostics.ts'
import { StatusPage } from './shell/status-page.tsx'

installWebDesktopApi()
installClientDiagnostics()

const report = (error: unknown) => reportClientError('react', error)
createRoot(document.getElementById('root') as HTMLElement, {
  onCaughtError: report,
  onUncaughtError: report,
}).render(<StatusPage />)

import { type Handler, handler } from '#main/runtime/index.ts'
import type { EInvoicingServices } from './services.ts'

export const eInvoicingHandlers = (services: EInvoicingServices): readonly Handler[] => [
  handler('zatca:status', 'zatca.view', () => services.status()),
  handler('zatca:create-device', 'zatca.manage', (form, user) => services.setup.createDevice(form, user)),
  handler('zatca:generate-csr', 'zatca.manage', ({ deviceId }, user) =>
    services.setup.generateCsr(deviceId, user),
  ),
  handler('zatca:unlink', 'zatca.manage', (_, user) => services.setup.unlink(user)),
  handler('zatca:start-onboarding', 'zatca.manage', (input, user) =>
    services.steps.startOnboarding(input, user),
  ),
  handler('zatca:finish-onboarding', 'zatca.manage', ({ deviceId }, user) =>
    services.steps.finishOnboarding(deviceId, user),
  ),
  handler('zatca:onboard', 'zatca.manage', (input, user) => services.steps.onboard(input, user)),
  handler('zatca:renew', 'zatca.manage', (input, user) => services.steps.renew(input, user)),
  handler('zatca:onboarding-log', 'zatca.view', () => services.onboardingLog()),
  handler('zatca:test-connection', 'zatca.manage', ({ deviceId }) =>
    services.manager.testConnection(deviceId),
  ),
  handler('zatca:check-compliance', 'zatca.manage', (input, user) =>
    services.givenInvoices.checkCompliance(input, user),
  ),
  handler('zatca:sign', 'zatca.manage', input => services.givenInvoices.sign(input)),
  handler('zatca:submit', 'zatca.manage', input => services.givenInvoices.submit(input)),
  handler('zatca:invoices', 'zatca.view', () => services.invoices()),
  handler('zatca:queue', 'zatca.view', () => services.queue()),
  handler('zatca:alerts', 'zatca.view', () => services.alerts()),
  handler('zatca:resend', 'zatca.manage', ({ id }) => services.issuance.resendZatcaInvoice(id)),
  handler(
    'zatca:retry-now',
    'zatca.manage',
    async () => (await services.retry.retryNow()) ?? { resent: 0, issued: 0, stillPending: 0 },
  ),
  handler('zatca:monitor', 'zatca.view', query => services.monitor(query)),
  handler('zatca:monitor-detail', 'zatca.view', ({ id }) => services.monitorDetail(id)),
  handler('zatca:export-archive', 'zatca.manage', range => services.archive.export(range)),
]

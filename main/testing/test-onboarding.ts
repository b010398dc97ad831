import type { ZatcaDeviceForm } from '#contract/zatca-onboarding.ts'
import type { ZatcaManager } from '#main/einvoicing/index.ts'
import { complianceSamples } from './gateway/test-clients.ts'
import type { TestGateway } from './gateway/test-gateway.ts'
import { TEST_DEVICE_FORM } from './test-device-form.ts'

/** Creates a device and gets both its certificates, past the gate and the journal. Returns its id. */
export async function onboardDevice(
  manager: ZatcaManager,
  gateway: TestGateway,
  changes: Partial<ZatcaDeviceForm> = {},
): Promise<string> {
  const form = { ...TEST_DEVICE_FORM, ...changes }
  const { deviceId } = dataOf(manager.createDevice(form))
  dataOf(await manager.startOnboarding(deviceId, gateway.newOtp(form.environment)))
  for (const sample of complianceSamples()) {
    const flag = form.invoiceType?.[sample.invoiceSubType.startsWith('01') ? 0 : 1]
    const seller = { ...sample.seller, vatNumber: form.vatNumber }
    if (flag !== '0') dataOf(await manager.checkCompliance(deviceId, { ...sample, seller }))
  }
  dataOf(await manager.finishOnboarding(deviceId))
  return deviceId
}

/** The data of a step that has to succeed. */
export function dataOf<Data>(step: { success: true; data: Data } | { success: false; error: string }): Data {
  if (!step.success) throw new Error(step.error)
  return step.data
}

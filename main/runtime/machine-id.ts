import { createHash } from 'node:crypto'

type Environment = Readonly<Record<string, string | undefined>>

/** Identifies the machine; in the cloud, where machines change, the tenant. */
export function defaultMachineIdProvider(environment: Environment = process.env): string {
  if (environment.KOLVEN_CLOUD !== '1') return environment.COMPUTERNAME || environment.HOSTNAME || 'default'
  const tenant = environment.KOLVEN_TENANT_ID ?? ''
  if (!/^[a-z\d][a-z\d-]{2,62}$/.test(tenant)) throw new Error('A stable KOLVEN_TENANT_ID is required')
  return `kolven-cloud-${tenant}`
}

export const getMachineId = (provider: () => string = defaultMachineIdProvider): string => provider()

/** The device's id at the ordering site. */
export const checkinDeviceUid = (machineId = getMachineId()): string =>
  `M-${createHash('sha256').update(`orbipos|${machineId}`).digest('hex').slice(0, 32)}`

import type { IssuedPairingCode, PairingCode, PairingQr, PosSyncStatus } from '#contract/remote.ts'
import { generateQRDataURL, unwrap } from '#main/einvoice/index.ts'
import type { PosSyncServer } from './pos-sync-server.ts'
import { getLanIps, SERVER_LABEL } from './server-address.ts'

export function pairingStatus({ store, isRunning, port, baseUrl }: PosSyncServer): PosSyncStatus {
  const active = store.getActiveCode()
  return {
    isRunning,
    port,
    ips: getLanIps(),
    baseUrl,
    tokenExists: store.getToken() !== null,
    demoMode: store.getDemoMode(),
    activeCode: active && shownCode(active),
  }
}

/** Opens the port, so that the phone can bring the code back. */
export async function issuePairingCode(server: PosSyncServer): Promise<IssuedPairingCode> {
  await server.ensureStarted()
  const issued = server.store.generateCode()
  return { ...shownCode(issued), baseUrl: server.baseUrl, token: issued.token }
}

/** The QR code gives a phone the token itself; the code beside it is the one to type instead. */
export async function pairingQr(server: PosSyncServer): Promise<PairingQr> {
  await server.ensureStarted()
  const { store, baseUrl } = server
  const token = store.ensureToken()
  const payload = JSON.stringify({ v: 1, baseUrl, token, label: SERVER_LABEL })
  const dataUrl = unwrap(generateQRDataURL(payload, { width: 280, margin: 1 }))
  return { payload, dataUrl, baseUrl, ...shownCode(store.getActiveCode() ?? store.generateCode()), token }
}

const shownCode = ({ code, createdAt, expiresAt }: PairingCode): PairingCode => ({
  code,
  createdAt,
  expiresAt,
})

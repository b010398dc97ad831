/*
 * Connects the "pos-sync:" channels to the pairing functions and to the server's store, each with
 * the settings permission it is registered under. Status, code and QR code go through the pairing
 * functions; the rest call the store directly.
 */
import { type Handler, handler } from '#main/runtime/index.ts'
import { issuePairingCode, pairingQr, pairingStatus } from './pair-phones.ts'
import type { PosSyncServer } from './pos-sync-server.ts'

/**
 * The demo switch accepts any value and turns it into a boolean before it reaches the store.
 */
export const phoneHandlers = (server: PosSyncServer): readonly Handler[] => [
  handler('pos-sync:get-status', 'settings.read', () => pairingStatus(server)),
  handler('pos-sync:generate-code', 'settings.read', () => issuePairingCode(server)),
  handler('pos-sync:get-qr', 'settings.read', () => pairingQr(server)),
  handler('pos-sync:rotate-token', 'settings.manage', () => ({ token: server.store.rotateToken() })),
  handler('pos-sync:set-demo', 'settings.manage', demoMode => ({
    demoMode: server.store.setDemoMode(Boolean(demoMode)),
  })),
  handler('pos-sync:get-pos-codes', 'settings.manage', () => server.store.ensurePosTrackCodes()),
  handler('pos-sync:rotate-pos-codes', 'settings.manage', () => server.store.rotatePosTrackCodes()),
]

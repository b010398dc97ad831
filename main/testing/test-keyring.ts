import { MasterKeyUnreadable, type SecureStorage } from '#host/desktop-host.ts'

/** As on a machine that never had a keyring. */
export const noStorage: SecureStorage = {
  isAvailable: () => false,
  encrypt: () => new Uint8Array(),
  decrypt: () => '',
  keyTrouble: () => undefined,
}

/** As while the keyring that holds the master key isn't running. */
export const unreachableKeyring: SecureStorage = {
  ...noStorage,
  keyTrouble: () => ({ reason: 'Out of reach.', isLasting: false }),
}

/** A fake keyring: inverts every byte, and marks its own output with a leading 0. */
export const keyring: SecureStorage = {
  isAvailable: () => true,
  encrypt: text => Buffer.concat([Buffer.of(0), Buffer.from(text).map(byte => byte ^ 255)]),
  decrypt: bytes => {
    if (bytes[0] !== 0) throw new Error('Not from this keyring')
    return Buffer.from(bytes.subarray(1).map(byte => byte ^ 255)).toString()
  },
  keyTrouble: () => undefined,
}

const failLocked = () => {
  throw new MasterKeyUnreadable('secure-storage.key', 'Refused.')
}
export const lockedKeyring: SecureStorage = {
  isAvailable: failLocked,
  encrypt: failLocked,
  decrypt: failLocked,
  keyTrouble: () => ({ reason: 'Refused.', isLasting: false }),
}

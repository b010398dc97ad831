/*
 * Saves device states into temporary folders, then changes file names, bytes, key file or keyring
 * and checks which kind `loadEncryptedState` answers. Given no keyring, the class encrypts with a
 * key that it keeps in `.fallback-key` beside the states, so both ways of storing are covered. The
 * kinds must stay distinct: a locked keyring may open later, whereas a damaged file will not mend.
 */
import { createHash } from 'node:crypto'
import { readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { getMachineId, replaceFile } from '#main/runtime/index.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { keyring, lockedKeyring, noStorage, unreachableKeyring } from '#main/testing/test-keyring.ts'
import { DeviceStateFiles } from './state-files.ts'
import { stateFilesIn } from './test-devices.ts'

/**
 * The private key is a word that is easy to search for, so a test can tell whether an error
 * message quotes the state.
 */
const state = { egsState: { privateKey: 'sesame' }, invoiceCounter: 9, previousInvoiceHash: 'hash' }
const found = { kind: 'found', state }

test('a state is stored under a safe name, and the legacy name counts only where that is missing', () => {
  const folder = temporaryFolder()
  const files = new DeviceStateFiles(folder)
  // Taken literally, this id would lead out of the folder. Its two dots and the slash each become
  // an underscore, which gives `___b`.
  expect(files.loadEncryptedState('../b', 'production')).toEqual({ kind: 'missing' })
  files.saveEncryptedState('../b', 'production', state)
  // An unknown environment is filed under sandbox.
  files.saveEncryptedState('../b', 'unheard-of', state)
  expect(stateFilesIn(folder)).toEqual(['___b.production.enc', '___b.sandbox.enc'])
  const file = files.getStateFilePath('../b', 'production')
  expect(readFileSync(file, 'utf8')).toMatch(/^fallback:[\da-f:]+$/)

  renameSync(file, join(folder, 'zatca', '___b.enc'))
  // A state written without a keyring must stay readable once there is one.
  expect(new DeviceStateFiles(folder, keyring).loadEncryptedState('../b', 'production')).toEqual(found)
  // An empty file under the current name hides the intact legacy one: falling back on it could
  // bring back an older state.
  writeFileSync(file, '')
  expect(files.loadEncryptedState('../b', 'production').kind).toBe('damaged')

  // Removes the files of every environment and the legacy one; the second call finds nothing and
  // must not throw.
  files.deleteEncryptedState('../b')
  files.deleteEncryptedState('../b')
  expect(stateFilesIn(folder)).toEqual([])
})

test('a file under the legacy key is read, and written again under the current one', () => {
  const folder = temporaryFolder()
  const files = new DeviceStateFiles(folder)
  const keyFile = join(folder, 'zatca', '.fallback-key')
  files.saveEncryptedState('a', 'sandbox', state)
  const name = `zatca-fallback-${getMachineId()}-${process.platform}-${process.arch}`
  // Puts the legacy key, a hash of machine, platform and architecture, in place of the stored one,
  // so the next save encrypts with it. With the key file then removed, loading has to derive that
  // key by itself.
  writeFileSync(keyFile, createHash('sha256').update(name).digest())
  files.saveEncryptedState('a', 'sandbox', state)
  rmSync(keyFile)
  expect(files.loadEncryptedState('a', 'sandbox')).toEqual(found)

  files.saveEncryptedState('a', 'sandbox', state)
  // The last save made a new key. Without it the state can't be read, which shows that the legacy
  // key was no longer used.
  rmSync(keyFile)
  expect(files.loadEncryptedState('a', 'sandbox').kind).toBe('damaged')
})

test.each([
  ['locked', 'the system refuses the master key', lockedKeyring, JSON.stringify(state)],
  ['locked', 'the keyring cannot be reached', unreachableKeyring, JSON.stringify(state)],
  ['unreadable', 'there was never a keyring', noStorage, JSON.stringify(state)],
  ['damaged', 'it is no JSON', keyring, '{"privateKey":sesame}'],
  ['damaged', 'its counter is no number', keyring, JSON.stringify({ ...state, invoiceCounter: 'sesame' })],
])('a state is %s when %s, and the reason quotes none of it', (kind, _fault, storage, json) => {
  const files = new DeviceStateFiles(temporaryFolder(), storage)
  // Written past `saveEncryptedState` and with the working keyring, so that malformed content gets
  // in and the first three rows differ only in the storage that reads them.
  replaceFile(files.getStateFilePath('a', 'sandbox'), keyring.encrypt(json))
  // JSON parse errors can quote the text they failed on, so the parser's message must not be
  // passed on.
  expect(files.loadEncryptedState('a', 'sandbox')).toEqual({
    kind,
    reason: expect.not.stringContaining('sesame'),
  })
})

test.each([
  ['emptied', () => Buffer.alloc(0)],
  ['cut off', (bytes: Buffer) => bytes.subarray(0, bytes.length / 2)],
  ['cut off after a few bytes', (bytes: Buffer) => bytes.subarray(0, 5)],
  ['filled with zeros', (bytes: Buffer) => Buffer.alloc(bytes.length)],
  // without a keyring they look like what one has encrypted
  ['filled with other bytes', (bytes: Buffer) => Buffer.alloc(bytes.length, 0xfe), 'unreadable'],
])(
  'a state is damaged when its file was %s, or its key file',
  (_damage, damaged, withoutKeyring = 'damaged') => {
    for (const storage of [keyring, noStorage]) {
      const folder = temporaryFolder()
      const files = new DeviceStateFiles(folder, storage)
      const load = () => files.loadEncryptedState('a', 'sandbox')
      files.saveEncryptedState('a', 'sandbox', state)
      const file = files.getStateFilePath('a', 'sandbox')
      const intact = readFileSync(file)
      writeFileSync(file, damaged(intact))
      expect(load().kind).toBe(storage === keyring ? 'damaged' : withoutKeyring)

      // The key file matters only without a keyring.
      if (storage === keyring) continue
      // The state is made whole again, so that the key file alone is at fault.
      writeFileSync(file, intact)
      const keyFile = join(folder, 'zatca', '.fallback-key')
      writeFileSync(keyFile, damaged(readFileSync(keyFile)))
      expect(load().kind).toBe('damaged')
      // Saving has to recover from a broken key file, or the device could not store a state again.
      files.saveEncryptedState('a', 'sandbox', state)
      expect(load()).toEqual(found)
    }
  },
)
